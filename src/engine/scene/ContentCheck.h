#pragma once
// Loads everything under content/ and tells each mistake with file and key. The caller says what stands in which
// folder. The list of sprites and clips beside a picture belongs to the picture.

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Assets.h"

namespace Engine {

// Files of one kind. A folder may hold several.
struct ContentFolder {
  std::string_view path;                    // "Settings/Units"; of two that match, the longer one counts
  std::span<const char* const> extensions;  // ".json"
  void (*load)(std::string_view address);   // none: somebody else looks after these files

  template <class T>
  static ContentFolder Of(std::string_view path) {
    return {path, T::extensions, [](std::string_view address) { Assets::load<T>(address); }};
  }
};

// Only in files whose names begin like this.
std::vector<std::string> findContentMistakes(std::span<const ContentFolder> folders, std::string_view beginning = {});

}  // namespace Engine
