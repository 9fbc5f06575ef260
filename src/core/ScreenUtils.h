#pragma once
// Which part of the screen is free of notches, rounded corners and fingers.

#include <glm/vec2.hpp>
#include <glm/vec4.hpp>

#include "engine/device/Screen.h"

namespace Core::ScreenUtils {

// What is taken off the screen, in parts of its size: left and lower side, right and upper side.
struct Insets {
  glm::vec2 low, high;
  bool operator==(const Insets&) const = default;
};

// The safe area without a further strip where phones have their camera: at the top, or at the side that was the top.
glm::ivec4 SafeAreaWithIndent(const glm::ivec4& safeArea, Engine::ScreenOrientation orientation);
inline glm::ivec4 SafeAreaWithIndent() {
  return SafeAreaWithIndent(Engine::Screen::safeArea(), Engine::Screen::orientation());
}

Insets RelativeSafeArea(const glm::ivec4& safeArea);
inline Insets RelativeSafeArea() { return RelativeSafeArea(Engine::Screen::safeArea()); }
inline Insets RelativeSafeAreaWithIndent() { return RelativeSafeArea(SafeAreaWithIndent()); }

}  // namespace Core::ScreenUtils
