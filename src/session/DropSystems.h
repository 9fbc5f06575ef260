#pragma once
// What the dead leave behind, and what it does for whoever collects it.

#include "data/Drops.h"
#include "data/Messages.h"
#include "data/MovementContracts.h"
#include "data/Persistence.h"
#include "data/Skills.h"
#include "data/Systems.h"
#include "database/Tables.h"

namespace Systems {

// A pickup with its view. `source` is who brought it about, if anybody.
Entity createPickup(World& world, Database::Drop& row, glm::vec2 place, Entity source = {});

// Whether another pickup lies within the row's distance of its like.
bool isCrowded(const Database::Drop& row, glm::vec2 place);

// Rolls once for each of the dead, as soon as there is a player.
class DropSystem final : public AEntitySetSystem {
 public:
  using Query = Filters<With<Dying, Position, Drops::Drops>, Without<PlayerComponent>>;
  explicit DropSystem(World& world);

 protected:
  void Update(float dt, Entity unit) override;

 private:
  IObstacleManager& _obstacles;
  EntitySet& _players;
};

// Gives collectors what lies within their radius. An explosion or a box ends a collector's turn for this step.
class DropCollectionSystem final : public AEntitySetSystem {
 public:
  using Query = Filters<With<DropCollector, Position>, Without<Disposing>>;
  explicit DropCollectionSystem(World& world);

 protected:
  void Update(float dt, Entity collector) override;

 private:
  void Collect(Entity collector, Entity pickup);

  // What each kind does.
  void Apply(Entity collector, const Heal& heal);
  void Apply(Entity collector, const Coins& coins);
  void Apply(Entity collector, const HighSpeed& speed);
  void Apply(Entity collector, const Explosive& explosive);
  void Apply(Entity collector, const Drops::Shield& shield);
  void Apply(Entity collector, const Drops::Shop& shop);
  void Apply(Entity collector, const Treasure& treasure);
  void Apply(Entity collector, const FreeSkills& box);
  template <class T>
  bool TryApply(Entity collector, Entity pickup);

  void OnLevelUpShown(Entity effect);
  void OnBoxDelayEnded(Entity delay);

  std::unique_ptr<EntitySet> _levelUpEffects, _boxDelays;
  Engine::Subscription _levelUpShown, _boxDelayEnded;
};

}  // namespace Systems
