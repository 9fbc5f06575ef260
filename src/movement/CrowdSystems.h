#pragma once
// Ties units to the crowd simulator. It takes one step every third fixed step, a simulating one: RvoOpenSystem takes
// over what has been computed since the last one, RVOSystem turns it into velocities and tells the crowd where
// everybody wants to go, RvoCloseSystem starts the next step. Other systems move the units in between. While there are
// no units the crowd stands still.

#include "data/MovementContracts.h"
#include "data/SceneLinks.h"
#include "data/Systems.h"
#include "movement/FlowField.h"

namespace RVO {
class Simulator;
}

namespace Systems {

struct RvoOpenSystem final : AEntitySetSystem {
  using Query = Filters<With<RVOAgent>>;
  explicit RvoOpenSystem(World& world);
  void PostUpdate(float) override;
};

struct RvoCloseSystem final : AEntitySetSystem {
  using Query = Filters<With<RVOAgent>>;
  using AEntitySetSystem::AEntitySetSystem;
  ~RvoCloseSystem() override;
  void PostUpdate(float) override;
};

// Keeps an agent for every unit, chooses what units run by the computer go for, and tells by `OutOfRange` whether their
// closest enemy is beyond their reach. Those that follow somebody stay with him and fight whoever comes near.
class RVOSystem final : public AEntitySetSystem {
 public:
  using Query = Filters<With<Velocity, Position, RVOAgent>, Without<RvoDisabled>>;
  explicit RVOSystem(World& world);
  ~RVOSystem() override;

  void Run(float dt) override;

 private:
  void PreUpdate(float) override;
  void Update(float, Entity unit) override;
  void PostUpdate(float) override { _flowField.Reset(); }

  void OnAdded(Entity unit);
  void OnRemoved(Entity unit);
  void AddAgent(Entity unit);
  void LetInAndOut();
  void MarkStanding();  // in the flow field
  // What the crowd is about to do isn't saved. So it begins its step anew from where everybody is and goes, both before
  // a save and after the run was restored: the two go on alike.
  void BeginAnew();
  void Synchronize(std::span<const Entity> units);  // gives their agents the units' places and velocities
  void ChoosePlayer();
  void FindLargeStanding();
  Entity LeaderOf(Entity follower) const;
  Entity FindInTheWay(Entity unit, glm::vec2 from, glm::vec2 to) const;
  // What makes a unit go there, at its own speed.
  glm::vec2 VelocityTo(Entity unit, Entity target, bool roundOthers) const;

  struct Leaving {
    Entity unit;
    int simID;
  };

  RVO::Simulator& _crowd;
  FlowField& _flowField;
  IFilterProvider& _units;
  IObstacleManager& _map;
  EntitySet& _players;
  EntitySet& _members;
  std::vector<Entity> _largeStanding;  // reach beyond the flow field, which so can't lead others round them
  std::vector<Entity> _joining;        // wait for the next simulating step
  std::vector<Leaving> _gone;          // empty but while they leave
  std::vector<Leaving> _leaving;       // keep their agents until then, in case they come back
  Entity _player;
  Engine::Subscription _obstacles, _added, _removed, _saving, _restored;
};

// Steers units far outside the view straight to their goal, without heed of anybody. Off while there is no player.
class DisabledRvoSystem final : public AEntitySetSystem {
 public:
  using Query = Filters<With<RVOAgent, SimID, RvoDisabled, Velocity, Position>>;
  explicit DisabledRvoSystem(World& world);

 private:
  void PreUpdate(float) override;
  void Update(float, Entity unit) override;
  glm::vec2 GoalOf(Entity unit, bool outOfRange) const;

  RVO::Simulator& _crowd;
  IFilterProvider& _units;
  EntitySet& _players;
  Entity _player;
  glm::vec2 _playerPosition{0};
  Engine::Subscription _added, _removed;
};

// Marks in the flow field who stands where, and has the ways computed anew before the crowd's next step.
class FlowFieldSystem final : public AEntitySetSystem {
 public:
  using Query = Filters<Without<RvoDisabled>, With<RVOAgent, Position, ScenoComponent>>;
  explicit FlowFieldSystem(World& world);

 private:
  void PreUpdate(float) override;
  void Update(float, Entity unit) override { _flowField.Occupy(unit, unit.Get<Position>()); }
  void PostUpdate(float) override;

  FlowField& _flowField;
  EntitySet& _players;
};

}  // namespace Systems
