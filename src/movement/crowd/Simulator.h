#pragma once
// The crowd: bodies that head where they want to go without running into each other or into obstacles. It knows nothing
// of entities.
//
// A step is computed by jobs on a copy while the game goes on. `doStep` starts it, `waitStep` takes over its results
// and overwrites whatever was set in between; agents come and go only before `doStep`. Queries answer for the places of
// the last finished step, which stay the same until the next one. They may be asked from several threads at once.

#include <memory>
#include <span>
#include <vector>

#include "engine/FunctionRef.h"
#include "engine/loop/Jobs.h"
#include "movement/crowd/Agent.h"
#include "movement/crowd/AgentTree.h"
#include "movement/crowd/ObstacleMap.h"

namespace RVO {

class Simulator {
 public:
  static constexpr int STEP = 3;  // fixed steps that one of the crowd covers

  static Simulator& Instance();  // the game's one
  Simulator() = default;
  ~Simulator() { Complete(); }
  Simulator(const Simulator&) = delete;
  Simulator& operator=(const Simulator&) = delete;

  // Forgets all agents and obstacles; the settings stay.
  void Clear();

  // --- Steps

  int UpdateCounter = 0;  // fixed steps so far
  bool NeedToUpdate() const { return UpdateCounter % STEP == 0; }
  bool IsNextToUpdate() const { return (UpdateCounter + 1) % STEP == 0; }  // the fixed step after this one

  float timeStep = 0.06f;  // seconds
  void doStep();
  float waitStep();  // returns the time that the crowd has lived through

  // --- Agents

  // What new agents start with; position, id and target type are their own.
  Agent defaultAgent;

  // An agent without a target type avoids nothing. Ids are never given out twice.
  int addAgent(glm::vec2 position, uint32_t targetType);
  void removeAgent(int id);
  int getNumAgents() const { return static_cast<int>(_live.agents.size()); }
  // Any field but id and target type may be changed. Valid until an agent is added or removed, or a step is taken over.
  Agent& getAgent(int id) { return _live.agents[_live.indexOf[id]]; }
  const Agent& getAgent(int id) const { return _live.agents[_live.indexOf[id]]; }
  // 0 when there is none, or the agent is on its way out.
  int getClosestEnemy(int id) const { return getAgent(id).removed ? 0 : getAgent(id).closestEnemy; }

  // --- Obstacles

  // A closed outline whose inside stops agents, if it runs counter-clockwise, or whose outside does. Returns its
  // handle, -1 for less than two corners. It takes effect with the second step from now. The largest outline of a new
  // map is the rim beyond which there is nothing: it is left out, and the next largest one frames the map.
  int addObstacle(std::span<const glm::vec2> vertices, uint32_t targetType);
  void RemoveObstacle(int handle);
  const ObstacleMap& GetObstacleMap() const { return *_obstacles; }
  // Where an agent gets that moves from one point to another, stopped by walls and sliding along them.
  glm::vec2 checkDesiredPositionAgainstObstacles(int id, glm::vec2 from, glm::vec2 to, bool& hit) const;

  // --- Queries. `accept` gets agent ids; agents on their way out are never found.

  using Accept = Engine::FunctionRef<bool(int id)>;

  // Fills `ids` with the agents whose bodies touch the circle, nearest first. Those with a radius above `bonusRadius`
  // may be missed.
  void GetInRadius(glm::vec2 position, float radius, float bonusRadius, Accept accept, std::vector<int>& ids) const;
  // The agent whose centre is nearest, if that is closer than the root of `rangeSq`; else 0.
  int GetNearest(glm::vec2 position, float rangeSq, Accept accept) const;
  // Fills `ids` with the agents whose centres are within the radius, nearest first.
  void GetCentresInRadius(glm::vec2 position, float radius, Accept accept, std::vector<int>& ids) const;
  // The agents that a projectile touches, nearest first, at least one and at most `maxCollisions`, without those in
  // `ignored` (which may be `ids` itself). Distances of contact count in whole units. A projectile aimed at team 1
  // alone passes through those who belong to others as well, and meets the few of that team where they are now: who
  // has just run out of its way isn't hit.
  void getCollidedAgentsForOneProjectile(glm::vec2 point, uint32_t targetType, float collisionRadius,
                                         float maxUnitRadius, int maxCollisions, std::span<const int> ignored,
                                         std::vector<int>& ids) const;

 private:
  struct Agents {
    std::vector<Agent> agents;
    std::vector<int> indexOf{-1};  // by id, -1 for those that are gone
  };

  void Complete();
  void ChooseVelocity(int index);          // of an agent of the running step, once all are sorted
  void Move(int index);                    // once all have chosen
  const Agent* FindPresent(int id) const;  // as it is now; none when it has gone or is on its way out
  // Calls visit(agent as it is now, squared distance).
  template <class Visit>
  void Walk(glm::vec2 point, float& rangeSq, Visit visit) const;
  // The tree's order depends on all it has held. Whoever deals blows or draws one of those found needs a lasting one.
  void SortByDistance(std::vector<int>& ids, glm::vec2 point) const;

  Agents _live;                   // what the game reads and writes
  Agents _job;                    // what the running step works on
  std::vector<Agent> _published;  // as of the last finished step, in the order of its tree
  std::vector<int> _playersSide;  // ids of those in it who are on the player's side alone
  AgentTree _tree, _jobTree;
  Engine::JobHandle _step;
  bool _isStepping = false;
  float _globalTime = 0;

  std::vector<Polygon> _polygons;
  int _nextHandle = 0;
  bool _polygonsChanged = false;
  std::shared_ptr<const ObstacleMap> _obstacles = std::make_shared<ObstacleMap>();
  std::vector<Polygon> _jobPolygons;
  std::shared_ptr<const ObstacleMap> _jobObstacles;  // being built, in place of the ones above
  Engine::JobHandle _build;
};

}  // namespace RVO
