#pragma once
// A plain aggregate that content fills: settings and the like. The file is the dictionary of its fields.
//
//   const auto settings = Assets::load<Record<Projectiles::Settings>>("Settings/Projectiles/Default");
//   settings->value._canRotate

#include "engine/scene/Assets.h"

namespace Engine {

class RecordFile {
 public:
  explicit RecordFile(const AssetFile& file);
  ~RecordFile();
  // Hands out the text once.
  void Fill(const std::function<void(const ContentValue& value)>& read);

 private:
  struct Text;
  std::unique_ptr<Text> _text;
};

template <class T>
struct Record final : Asset {
  static constexpr std::array extensions{".json"};
  static std::shared_ptr<Record> Read(const AssetFile& file) { return std::make_shared<Record>(file); }
  // On the main loop, since it may name templates.
  void Finish() {
    _file.Fill([this](const ContentValue& written) { readField(written, value); });
  }

  explicit Record(const AssetFile& file) : _file(file) {}
  T value{};

 private:
  RecordFile _file;
};

}  // namespace Engine
