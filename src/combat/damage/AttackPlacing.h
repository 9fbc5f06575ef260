#pragma once
// Where attacks of each kind take place and which way they go. The container of an attack's payloads gets both, and
// from it every payload that has none of its own. The host is the skill, shot or effect that attacks.
// Damage and knocks do without a place, as there are so many of them: ask placeOf.

#include "core/RND.h"
#include "data/EntityExtensions.h"
#include "data/MovementContracts.h"
#include "data/Skills.h"
#include "data/Systems.h"

namespace Systems {

// The entity with the Position of a blow: the blow itself, or its container.
inline Entity placeOf(Entity blow) { return blow.Has<Position>() ? blow : GetOrDefault<Payload>(blow).owner; }

class AttackDirectionUnpacker {
 public:
  explicit AttackDirectionUnpacker(World& world) : _rnd(world.Get<RND>()) {}

  // Asked before the first payload is served. A container that has a direction by then needs none.
  static bool Concerns(Entity container, Entity host) {
    return host.Has<Attack>() && !container.IsEnabled<Direction>();
  }
  void Decide(Entity container, Entity host) const;
  static void HandOn(Entity container, Entity payload);

 private:
  glm::vec2 Choose(Entity host, Entity source) const;

  RND& _rnd;
};

class AttackPositionUnpacker {
 public:
  explicit AttackPositionUnpacker(World& world);

  static bool Concerns(Entity host) { return host.Has<Attack>(); }
  void Decide(Entity container, Entity host) const;
  static void HandOn(Entity container, Entity payload);

 private:
  std::optional<glm::vec2> PlaceInstant(Entity container) const;
  std::optional<glm::vec2> PlaceAtEnemy(Entity source, Entity skill, float reach) const;
  glm::vec2 PlaceAround(Entity source, Entity host) const;

  RND& _rnd;
  IFilterProvider& _units;
  bool _autoAim;
  Subscription _autoAimSub;
};

}  // namespace Systems
