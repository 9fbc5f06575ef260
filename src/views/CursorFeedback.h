#pragma once
// What the cursor does over units: it grows where a crowd would hide it, and the player's creature notices it.

#include "data/Input.h"
#include "data/Movement.h"
#include "data/Systems.h"

namespace Systems {

// A system of the input world. Only a crosshair grows, and not beside the player's creature.
class CursorEnlargeSystem final : public AEntitySetSystem {
 public:
  using Query = Filters<With<Components::Input::Cursor>>;
  using AEntitySetSystem::AEntitySetSystem;

 protected:
  void Update(float dt, Entity cursor) override;

 private:
  float _size = 1, _untilLook = 0;  // the latter in seconds
  bool _isCrowded = false;
};

// A system of the game world: tells when the cursor comes to lie over the player's creature, and when it leaves.
class UnderCursorSystem final : public AEntitySetSystem {
 public:
  using Query = Filters<With<PlayerComponent, Position, RVOAgent>, Without<Disposing, Dying>>;
  explicit UnderCursorSystem(World& world);

 protected:
  void Update(float dt, Entity player) override;

 private:
  const EntitySet* _cursors = nullptr;  // of the input world, which outlives runs; none without one
  bool _isOver = false;
};

}  // namespace Systems
