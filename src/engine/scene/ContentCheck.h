#pragma once
// Loads everything under content/ and tells each mistake with file and key. The caller says what stands in which
// folder; pictures and what belongs to them are found by themselves.

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Assets.h"

namespace Engine {

struct ContentFolder {
  std::string_view path;                   // "Settings/Units"; of two that match, the longer one counts
  void (*load)(std::string_view address);  // none: somebody else looks after these files

  template <class T>
  static ContentFolder Of(std::string_view path) {
    return {path, [](std::string_view address) { Assets::load<T>(address); }};
  }
};

// Only in files whose names begin like this.
std::vector<std::string> findContentMistakes(std::span<const ContentFolder> folders, std::string_view beginning = {});

}  // namespace Engine
