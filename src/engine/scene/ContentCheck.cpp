#include "engine/scene/ContentCheck.h"

#include <sstream>

#include "engine/scene/Content.h"

namespace Engine {
namespace {

namespace fs = std::filesystem;

// What stands there. Raises a ContentError when nothing like this file does.
const ContentFolder& folderOf(const fs::path& file, std::span<const ContentFolder> folders) {
  const std::string address = fs::path(file).replace_extension().generic_string();
  const ContentFolder* folder = nullptr;
  std::vector<std::string_view> extensions;
  for (const ContentFolder& one : folders) {
    if (!address.starts_with(one.path)) continue;
    extensions.insert(extensions.end(), one.extensions.begin(), one.extensions.end());
    const bool isIt = std::ranges::count(one.extensions, file.extension().string()) > 0;
    if (isIt && (!folder || one.path.size() > folder->path.size())) folder = &one;
  }
  if (folder) return *folder;
  if (extensions.empty()) throw ContentError("nothing in the program reads this file; is it in the right folder?");
  if (file.extension() == ".json" && std::ranges::count(extensions, ".png"))
    throw ContentError(
        fmt::format("there is no picture {}.png, whose sprites and clips this file lists", file.stem().string()));
  throw ContentError(fmt::format("the program reads only {} here", fmt::join(extensions, ", ")));
}

}  // namespace

std::vector<std::string> findContentMistakes(std::span<const ContentFolder> folders, std::string_view beginning) {
  std::vector<fs::path> files;
  for (const auto& file : fs::recursive_directory_iterator(Content::root()))
    if (file.is_regular_file()) files.push_back(file.path().lexically_relative(Content::root()));
  std::ranges::sort(files);

  std::vector<std::string> mistakes;
  // Whoever uses a broken file meets its mistake too.
  const auto add = [&](std::string mistake) {
    if (std::ranges::find(mistakes, mistake) == mistakes.end()) mistakes.push_back(std::move(mistake));
  };
  for (const fs::path& path : files) {
    const std::string file = path.generic_string();
    if (!file.starts_with(beginning)) continue;
    if (path.extension() == ".json" && fs::exists((Content::root() / path).replace_extension(".png"))) continue;
    try {
      const ContentFolder& folder = folderOf(path, folders);
      if (folder.load) folder.load(fs::path(path).replace_extension().generic_string());
    } catch (const Error& error) {
      std::istringstream lines(error.what());  // one mistake each
      for (std::string what; std::getline(lines, what);) {
        std::error_code isNoName;
        const bool namesFile = fs::is_regular_file(Content::root() / what.substr(0, what.find(": ")), isNoName);
        add(namesFile ? what : fmt::format("{}: {}", file, what));
      }
    }
  }
  return mistakes;
}

}  // namespace Engine
