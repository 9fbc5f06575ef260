#pragma once
// Chooses an agent's next velocity: the one nearest to where it wants to go that keeps it clear of others and of
// obstacles for its time horizons, provided that the others do their half.
//
// Each neighbour forbids a half of the plane of velocities; what is left of the disc of possible speeds is searched for
// the best velocity. When nothing is left, obstacles keep their claim and the worst breach of the others' is made as
// small as possible.

#include <span>

#include "movement/crowd/Agent.h"
#include "movement/crowd/AgentTree.h"
#include "movement/crowd/ObstacleMap.h"

namespace RVO {

// The crowd as it stands when a step begins. A step writes only what it chooses into the agents.
struct Surroundings {
  std::span<const Agent> agents;
  const AgentTree& tree;
  const ObstacleMap& obstacles;
  float timeStep;
};

// Sets the agent's newVelocity (unless it is controlled) and closestEnemy.
void computeVelocity(Agent& agent, const Surroundings& around);

}  // namespace RVO
