#pragma once
// Signs at the picture's edge that lead to what can't be seen: bosses outside of it, and pickups there or behind the
// display while none of their kind is in view. Each is an entity with an object on the canvas of its pool, whose
// rectangle is the frame in which signs stand.

#include "data/Drops.h"
#include "data/Skills.h"
#include "movement/WindowSystem.h"
#include "views/marks/PaletteSwap.h"

namespace Systems {

struct MarkerKind;

// On the entity of a sign: where it leads.
struct LeadsTo {
  SAVED(Never)
  EntityLink target;
};

class MarkerSystem final : public AWindowSystem {
 public:
  using Query =
      Filters<With<AnimationReady, Position>, WithEither<Drop, Boss>, Without<Constructing, Dying, Disposing>>;
  explicit MarkerSystem(World& world);
  void Run(float dt) override;

 protected:
  void Update(float dt, Entity entity) override;

 private:
  struct Sign {
    Entity target;
    const MarkerKind* kind = nullptr;
    float distance = 0;  // squared, from the player's creature
    Entity marker;
  };
  struct Nearest {
    Sign sign;
    bool isOneInView = false;
  };

  void Choose(float dt);
  void Show(Sign& sign);

  EntitySet& _players;
  glm::vec2 _player{0};
  std::vector<Nearest> _nearest;      // by kind
  std::vector<Sign> _wanted, _shown;  // those to be drawn on top last
};

}  // namespace Systems

namespace ScenoComponents {

// A picture of what is out there, and an arrow toward it.
class MarkerView final : public Engine::Component {
 public:
  void Show(Data::Entity marker, const std::string& icon, Global::UI::MarkerArrowColor colour);
  void PointTo(Global::UI::RelativePosition side);

 private:
  Engine::Ref<Engine::Image> _icon, _arrow;
  Engine::Ref<PaletteSwap> _arrowColour;

  EDITOR(MarkerView, Component, _icon, _arrow, _arrowColour)
};

// On a part of the display behind which no pickup can be seen.
class HidesPickups final : public Engine::Component {
 public:
  void OnEnable() override { _all.emplace_back(this); }
  void OnDisable() override { std::erase(_all, this); }

  static bool AnyAt(glm::vec2 point);  // of the screen, in pixels

 private:
  static inline std::vector<Engine::Ref<HidesPickups>> _all;  // that are shown
  EDITOR(HidesPickups, Component)
};

}  // namespace ScenoComponents
