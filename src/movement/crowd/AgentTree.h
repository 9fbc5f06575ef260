#pragma once
// Finds the agents near a point. Building sorts the agents, so that those who stand together lie together in memory.

#include <span>
#include <vector>

#include "movement/crowd/Agent.h"

namespace RVO {

class AgentTree {
 public:
  static constexpr uint32_t EVERYBODY = ~0u;  // as target type of a walk

  // Moves the agents into the order of the tree. `indexOf` says for each agent id where it is, and is kept right.
  void Build(std::span<Agent> agents, std::span<int> indexOf);
  // Follows agents that have moved since, but keep their order.
  void Refit(std::span<const Agent> agents) {
    if (!agents.empty()) Refit(agents, _nodes[0]);
  }

  // Calls visit(index) for the agents of every leaf whose bodies come nearer to the point than the root of `rangeSq`,
  // nearest leaves first as far as possible. The visitor may lower the range meanwhile. Leaves in which nobody shares a
  // bit with `targetType` are left out.
  template <class Visit>
  void Walk(glm::vec2 point, float& rangeSq, uint32_t targetType, Visit&& visit) const {
    if (!_nodes.empty() && _nodes[0].targetTypes & targetType) Walk(_nodes[0], point, rangeSq, targetType, visit);
  }

 private:
  struct Node {
    int begin, end;        // agents
    int left, right;       // nodes; the root as left child: a leaf
    glm::vec2 min, max;    // around their bodies
    uint32_t targetTypes;  // of all its agents; a bit of its own stands for those without any
  };
  static constexpr uint32_t ANYBODY = 1u << 31;

  void Build(std::span<Agent> agents, std::span<int> indexOf, int begin, int end, int node);
  void Refit(std::span<const Agent> agents, Node& node);

  static void Enclose(Node& node, const Agent& agent) {
    node.min = glm::min(node.min, agent.position - agent.radius);
    node.max = glm::max(node.max, agent.position + agent.radius);
  }
  static float DistanceSq(const Node& node, glm::vec2 point) {
    const glm::vec2 gap = glm::max(glm::vec2(0), glm::max(node.min - point, point - node.max));
    return glm::dot(gap, gap);
  }

  template <class Visit>
  void Walk(const Node& node, glm::vec2 point, float& rangeSq, uint32_t targetType, Visit& visit) const {
    if (node.left == 0) {
      for (int i = node.begin; i < node.end; ++i) visit(i);
      return;
    }
    const Node* near = &_nodes[node.left];
    const Node* far = &_nodes[node.right];
    float nearSq = DistanceSq(*near, point), farSq = DistanceSq(*far, point);
    if (farSq <= nearSq) {
      std::swap(near, far);
      std::swap(nearSq, farSq);
    }
    if (nearSq < rangeSq && near->targetTypes & targetType) Walk(*near, point, rangeSq, targetType, visit);
    if (farSq < rangeSq && far->targetTypes & targetType) Walk(*far, point, rangeSq, targetType, visit);
  }

  std::vector<Node> _nodes;
};

}  // namespace RVO
