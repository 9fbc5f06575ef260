#include "engine/scene/Record.h"

#include "engine/scene/ContentJson.h"

namespace Engine {

struct RecordFile::Text {
  PlainSource source;
  Json json;
};

RecordFile::RecordFile(const AssetFile& file)
    : _text(std::make_unique<Text>(PlainSource(file.GetName()), readJson(file))) {}

RecordFile::~RecordFile() = default;

void RecordFile::Fill(const std::function<void(const ContentValue& value)>& read) {
  const auto text = std::move(_text);
  read(ContentValue(&text->json, text->source));
}

}  // namespace Engine
