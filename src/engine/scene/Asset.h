#pragma once
// What the program loads from content/. An asset's address is its path there without the extension; a thing inside of a
// file follows after another slash ("Units/Shadows/M" is the sprite M of the picture Units/Shadows.png).

#include <string>
#include <string_view>

#include "engine/Errors.h"

namespace Engine {

// A mistake in a content file; the text names file and key.
struct ContentError : Error {
  using Error::Error;
};

// "Sprite" of "Engine::Sprite", as messages name a type; templates go without their arguments.
constexpr std::string_view shortName(std::string_view typeName) {
  typeName = typeName.substr(0, typeName.find('<'));
  return typeName.substr(typeName.rfind(':') + 1);
}

// Assets never change once they are loaded, and the catalogue keeps them: components hold them as plain `const
// Sprite*`.
struct Asset {
  Asset() = default;
  Asset(const Asset&) = delete;
  Asset& operator=(const Asset&) = delete;
  virtual ~Asset() = default;

  std::string address;
  std::string name;  // the last part of the address
};

}  // namespace Engine
