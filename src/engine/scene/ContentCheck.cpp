#include "engine/scene/ContentCheck.h"

#include "engine/draw/Sprite.h"
#include "engine/scene/Content.h"

namespace Engine {

std::vector<std::string> findContentMistakes(std::span<const ContentFolder> folders, std::string_view beginning) {
  namespace fs = std::filesystem;
  std::vector<fs::path> files;
  for (const auto& file : fs::recursive_directory_iterator(Content::root()))
    if (file.is_regular_file()) files.push_back(file.path());
  std::ranges::sort(files);

  std::vector<std::string> mistakes;
  // Whoever uses a broken file meets its mistake too.
  const auto add = [&](std::string mistake) {
    if (std::ranges::find(mistakes, mistake) == mistakes.end()) mistakes.push_back(std::move(mistake));
  };
  for (const fs::path& path : files) {
    const std::string file = path.lexically_relative(Content::root()).generic_string();
    if (!file.starts_with(beginning)) continue;
    const std::string address = fs::path(file).replace_extension().generic_string();
    const bool isPicture = path.extension() == ".png";
    if (!isPicture && fs::exists(fs::path(path).replace_extension(".png"))) continue;
    const ContentFolder* folder = nullptr;
    for (const ContentFolder& one : folders)
      if (address.starts_with(one.path) && (!folder || one.path.size() > folder->path.size())) folder = &one;
    try {
      if (isPicture) {
        Assets::load<SpriteSheet>(address);
      } else if (!folder) {
        add(fmt::format("{}: nothing in the program reads this file", file));
      } else if (folder->load) {
        folder->load(address);
      }
    } catch (const Error& error) {
      const std::string_view what = error.what();
      std::error_code isNoName;
      const bool namesFile = fs::is_regular_file(Content::root() / what.substr(0, what.find(": ")), isNoName);
      add(namesFile ? std::string(what) : fmt::format("{}: {}", file, what));
    }
  }
  return mistakes;
}

}  // namespace Engine
