#pragma once
// What the simulation asks about the ground: who is near (the position service) and where one can stand and go (the
// obstacle manager). Both are components of the root world:
//
//   ILocator& enemies = root.Get<IPositionService>().Filters(game).ExceptTargetType(-1);
//   if (const Entity nearest = enemies.TryGetNearestEntity(unit, 80 * 80)) …
//
// Positions are ground points; distances are measured between centres unless said otherwise.

#include <concepts>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "data/CoreComponents.h"
#include "data/Movement.h"
#include "engine/Event.h"
#include "engine/FunctionRef.h"

namespace Data {
namespace Components::Movement {

// The body of a unit that is moved by hand (the player, knocked and charging units) and slides along walls: an ellipse,
// `radius` wide to each side and yScale times that high. Its centre stands a quarter radius above the unit's position.
struct CollisionalAgent {
  ECS(128, 4096)
  glm::vec2 centre{};
  float radius{};
  uint32_t targetType{};  // what stops it, one of TargetType's obstacle bits
  float yScale = 1;
};

}  // namespace Components::Movement

namespace Contracts {

// Questions about the units around a place, all through one filter. Units that are leaving the world are never found.
class ILocator {
 public:
  static constexpr float SummonAggroRadius = 80;

  virtual ~ILocator() = default;

  // The unit of a crowd agent; the filter plays no part. Empty when there is none.
  virtual Entity TryGetAgent(int simID) const = 0;

  // Calls `action(own agent, found agent)` for everyone within the radius, the unit itself included.
  virtual void ExecuteAround(Entity unit, float radius, Engine::FunctionRef<void(int, int)> action) const = 0;
  virtual void ExecuteAround(glm::vec2 position, float radius, Engine::FunctionRef<void(int)> action) const = 0;

  // Units whose bodies touch the circle; never the asking unit. Bodies up to `bonusRadius` wide are sure to be found.
  // `entities` is overwritten; false when nobody was found.
  virtual bool TryGetAgentsInRadius(glm::vec2 position, float radius, float bonusRadius,
                                    std::vector<Entity>& entities) const = 0;
  virtual bool TryGetAgentsInRadius(Entity unit, float radius, float bonusRadius,
                                    std::vector<Entity>& entities) const = 0;

  // The nearest unit, other than the asking one, closer than the root of `startRadiusSq`; else the empty entity.
  virtual Entity TryGetNearestEntity(glm::vec2 position,
                                     float startRadiusSq = std::numeric_limits<float>::infinity()) const = 0;
  virtual Entity TryGetNearestEntity(Entity unit,
                                     float startRadiusSq = std::numeric_limits<float>::infinity()) const = 0;
};

// The filters of one world. Those by team are kept and shared; others are made anew at each call and live as long as
// the caller keeps them.
class IFilterProvider {
 public:
  virtual ~IFilterProvider() = default;

  virtual ILocator& EmptyFilter() = 0;
  // Units without a common team with `targetType`; with -1, without one with the asking unit.
  virtual ILocator& ExceptTargetType(int targetType) = 0;
  // Units that belong to all teams of `targetType`; with -1, to all of the asking unit's.
  virtual ILocator& MatchTargetType(int targetType, bool notDying) = 0;

  // Units that have the component, or with `invert` those that lack it.
  template <class T>
  std::unique_ptr<ILocator> HasComponent(bool invert) {
    return CustomFilter([this, invert](int, int candidate) {
      const Entity unit = TryGetEntity(candidate);
      return unit && unit.Has<T>() != invert;
    });
  }
  // Units whose component equals the value, or with `invert` those where it differs. No value: the asking unit's own.
  template <class T>
  std::unique_ptr<ILocator> CustomFilter(std::optional<T> value, bool invert) {
    return CustomFilter([this, value, invert](int source, int candidate) {
      const Entity unit = TryGetEntity(candidate);
      if (!unit || !unit.Has<Components::Position>() || !unit.Has<T>()) return false;
      if (value) return invert != Engine::equal(unit.Get<T>(), *value);
      const Entity asking = TryGetEntity(source);
      return asking && asking.Has<T>() && invert != Engine::equal(unit.Get<T>(), asking.Get<T>());
    });
  }
  // `filter(asking agent, candidate)`; the first is 0 when the question is about a point.
  virtual std::unique_ptr<ILocator> CustomFilter(std::function<bool(int, int)> filter) = 0;

  // The unit of a crowd agent, or the empty entity.
  virtual Entity TryGetEntity(int agentId) const = 0;
};

class IPositionService {
 public:
  virtual ~IPositionService() = default;
  virtual IFilterProvider& Filters(Norvec::World& world) = 0;
};

// The obstacles of the loaded map. Filters are TargetType values of which only the obstacle bits count. Without a map,
// everything is free.
class IObstacleManager {
 public:
  virtual ~IObstacleManager() = default;

  // Whether one can stand there.
  virtual bool CheckPosition(glm::vec2 position, uint32_t filter) const = 0;
  bool CheckPosition(glm::vec2 position, glm::vec2 rootPosition, uint32_t filter) const {
    return CheckPosition(position + rootPosition, filter);
  }
  // Whether the way is free; otherwise `intersection` is where it is blocked first.
  virtual bool CheckLine(glm::vec2 start, glm::vec2 end, uint32_t filter, glm::vec2& intersection) const = 0;

  // Where to head for on the way to a place: there, or round the corner of an obstacle that bars the way.
  virtual glm::vec2 FindWay(glm::vec2 start, glm::vec2 end, uint32_t filter, float radius) const = 0;

  // The place itself or a free one near it, relative to `rootPosition` like the given one. With backup points, a
  // blocked place is moved to a spawn point at the border of the view if there is one.
  virtual glm::vec2 CorrectPosition(glm::vec2 rootPosition, glm::vec2 position, uint32_t filter,
                                    bool useBackupPoints) = 0;
  void CorrectPositions(glm::vec2 rootPosition, std::span<glm::vec2> positions, uint32_t filter, bool useBackupPoints) {
    for (glm::vec2& position : positions) position = CorrectPosition(rootPosition, position, filter, useBackupPoints);
  }

  // Gives the unit a CollisionalAgent, unless it has one; false when the map has no obstacles for its kind.
  virtual bool AddAgent(Entity entity, float yScale = 1) = 0;
  virtual bool RemoveAgent(Entity entity) = 0;
  // False when it touches an obstacle; `correction` then is the way out of it.
  virtual bool CheckAgent(const Components::CollisionalAgent& agent, glm::vec2& correction) const = 0;
  virtual void MoveAgent(Components::CollisionalAgent& agent, glm::vec2 movement) const = 0;
  virtual glm::vec2 GetAgentPosition(const Components::CollisionalAgent& agent) const = 0;

  // The outlines of each obstacle of a map that has been loaded, and whom they stop.
  Engine::Event<std::span<const std::vector<glm::vec2>>, uint32_t> ObstacleLoaded;
};

}  // namespace Contracts
using namespace Contracts;

}  // namespace Data
