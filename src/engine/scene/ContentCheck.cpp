#include "engine/scene/ContentCheck.h"

#include "engine/draw/Sprite.h"
#include "engine/scene/Content.h"

namespace Engine {

std::vector<std::string> findContentMistakes(std::span<const ContentFolder> folders) {
  namespace fs = std::filesystem;
  std::vector<fs::path> files;
  for (const auto& file : fs::recursive_directory_iterator(Content::root()))
    if (file.is_regular_file()) files.push_back(file.path());
  std::ranges::sort(files);

  std::vector<std::string> mistakes;
  for (const fs::path& path : files) {
    const std::string file = path.lexically_relative(Content::root()).generic_string();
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
        mistakes.push_back(fmt::format("{}: nothing in the program reads this file", file));
      } else if (folder->load) {
        folder->load(address);
      }
    } catch (const std::exception& error) {
      const std::string_view what = error.what();
      mistakes.push_back(what.starts_with(file) ? std::string(what) : fmt::format("{}: {}", file, what));
    }
  }
  return mistakes;
}

}  // namespace Engine
