#pragma once
// What simulation and views say to each other about looks.

#include "core/EnumUtils.h"
#include "data/Contracts.h"

namespace Data {

// The 32-bit hash by which animations are known. Saves hold it, so it never changes; 0 stands for none.
constexpr int32_t animationKey(std::string_view name) {
  uint32_t hash = 2166136261u;
  for (const char c : name) hash = (hash ^ static_cast<uint8_t>(c)) * 16777619u;
  return static_cast<int32_t>(hash ? hash : 1);
}

namespace Components::Visuals {

namespace Animations {

// A sprite animation being played. Frames and events lie in the asset containers, one sprite a fixed step.
struct SimpleAnimation {
  struct Event {
    std::string key;
    float time;  // seconds from the start
  };

  ECS(1024, 4096)
  SAVED(Map, 4, true)
  int32_t key = 0;
  float time = 0;  // played so far
  int32_t nextEventIndex = 0;
  float speed = 1;
  bool loop = false;
  float length = 0;  // seconds
  std::span<const Engine::Sprite* const> sprites;
  const Engine::Sprite* shown = nullptr;  // by the view, since the clip began
  std::span<const Event> events;
  Engine::Ref<IAnimationEventReceiver> eventReceiver;

  bool IsEmpty() const { return key == 0; }
  bool operator==(const SimpleAnimation& other) const {
    return key == other.key && std::abs(speed - other.speed) < 1e-6f;
  }
  // Puts what was read from a save onto a freshly built animation.
  SimpleAnimation Continued(const SimpleAnimation& saved) const {
    SimpleAnimation animation = *this;
    animation.time = saved.time;
    animation.nextEventIndex = saved.nextEventIndex;
    animation.speed = saved.speed;
    return animation;
  }
};

// clang-format off
struct AnimationLayer { SAVED(Entry) std::string name; EntityLink entity; };
struct SimpleAnimationLayers { ECS(256, 4096) std::vector<AnimationLayer> layers; };  // who plays each
struct IgnorePivots { ECS(1, 4096) };  // an image keeps its rectangle, whatever it shows

}  // namespace Animations
using namespace Animations;

struct Offset            { glm::vec2 value{}; };
struct UnitAnimationInfo { ECS(1024, 4096) SAVED(ByCount, 1) bool flip{}; float height{}; };

namespace UI {
struct Icon         { std::string icon, animations; };  // a request
struct Marker       { SAVED(Never) std::string icon; Global::UI::MarkerArrowColor arrowColor{}; std::string arrowColorKey = ToLowerCaseString(arrowColor); };
struct SortingOrder { ECS(128, 4096) int32_t value{}; };  // of a card among the player's skills
}  // namespace UI
using UI::Icon;
using UI::SortingOrder;
// clang-format on

}  // namespace Components::Visuals

namespace Components {
using namespace Visuals;
}

}  // namespace Data
