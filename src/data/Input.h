#pragma once
// The player's input as data. The first four stand on the input world; each button action has an entity with its flags.

#include "core/EnumExtensions.h"
#include "data/Contracts.h"

namespace Data::Components {
namespace Input {

// clang-format off
struct InputComponent       { glm::vec2 moveDirection{}, lookDirection{}, mousePosition{}; };
struct InputSourceComponent {
  Global::Input::Device device{};
  bool hasConnectedJoysticks{};
  // Whether the player points at things just now: on a keyboard, keys may lead while the mouse rests.
  bool hasPointer = Core::EnumExtensions::HasPointer(device);
};
// The screen's smallest size, in its own pixels; larger screens show these pixels as whole multiples.
inline constexpr glm::ivec2 REFERENCE_SIZE{640, 360};
struct Window {
  int32_t width{}, height{};            // screen pixels
  int32_t uiScale{};                    // screen pixels per reference pixel
  int32_t pixelWidth{}, pixelHeight{};  // reference pixels
  float orthoSize{};                    // half the height in reference pixels, with the part of one that may be left over
};
struct GameTime  { bool isPaused{}; };

struct ButtonAction { int32_t id{}; };
struct Pressed   {};  // in this update
struct Released  {};  // in this update
struct IsPressed {};
struct Repeat    { float firstThreshold{}, threshold{}, elapsed{}; bool isFirst = true; };  // seconds
struct Cursor    { SAVED(Never) Engine::Ref<ICursor> cursor; };
// clang-format on

}  // namespace Input
using namespace Input;
}  // namespace Data::Components
