#include "movement/crowd/AgentTree.h"

namespace RVO {
namespace {

constexpr int MAX_LEAF_SIZE = 10;

}  // namespace

void AgentTree::Build(std::span<Agent> agents, std::span<int> indexOf) {
  _nodes.resize(2 * agents.size());
  if (!agents.empty()) Build(agents, indexOf, 0, static_cast<int>(agents.size()), 0);
}

void AgentTree::Build(std::span<Agent> agents, std::span<int> indexOf, int begin, int end, int index) {
  Node& node = _nodes[index];
  node = {begin, end, 0, 0, agents[begin].position, agents[begin].position, ANYBODY};
  for (const Agent& agent : agents.subspan(begin, end - begin)) {
    Enclose(node, agent);
    node.targetTypes |= agent.targetType;
  }
  if (end - begin <= MAX_LEAF_SIZE) return;

  const int axis = node.max.x - node.min.x > node.max.y - node.min.y ? 0 : 1;
  const float middle = 0.5f * (node.min[axis] + node.max[axis]);
  int left = begin, right = end;
  while (left < right) {
    while (left < right && agents[left].position[axis] < middle) ++left;
    while (left < right && agents[right - 1].position[axis] >= middle) --right;
    if (left >= right) break;
    std::swap(agents[left], agents[right - 1]);
    indexOf[agents[left].id] = left;
    indexOf[agents[right - 1].id] = right - 1;
    ++left;
    --right;
  }
  // All stand at one point, or within the body of a large one: any half will do.
  if (left == begin || left == end) left = (begin + end) / 2;
  node.left = index + 1;
  node.right = index + 2 * (left - begin);
  Build(agents, indexOf, begin, left, node.left);
  Build(agents, indexOf, left, end, node.right);
}

void AgentTree::Refit(std::span<const Agent> agents, Node& node) {
  if (node.left == 0) {
    node.min = node.max = agents[node.begin].position;
    for (const Agent& agent : agents.subspan(node.begin, node.end - node.begin)) Enclose(node, agent);
    return;
  }
  Node &left = _nodes[node.left], &right = _nodes[node.right];
  Refit(agents, left);
  Refit(agents, right);
  node.min = glm::min(left.min, right.min);
  node.max = glm::max(left.max, right.max);
}

}  // namespace RVO
