#pragma once
// The obstacles of a map, made ready for questions. A map never changes once it is built: whoever holds one can go on
// asking it from any thread while the next one is being built.
//
// The edges form a tree in which each splits the plane by its line. Obstacles lie to the left of their edges, so agents
// see them from the right; an outline that runs clockwise walls them in.

#include <cstdint>
#include <span>
#include <vector>

#include "movement/crowd/Geometry.h"

namespace RVO {

// An outline as it was added.
struct Polygon {
  int handle = 0;
  uint32_t targetType = 0;  // whom it stops
  std::vector<glm::vec2> vertices;

  float DoubleArea() const;  // never negative
};

// A corner and the edge from there to the next one.
struct Obstacle {
  glm::vec2 point{};
  glm::vec2 direction{};  // of the edge, length 1
  int next = 0, previous = 0;
  int left = -1, right = -1;  // in the tree, -1 for none
  uint32_t targetType = 0;
  bool convex = true;
};

class ObstacleMap {
 public:
  ObstacleMap() = default;
  // `extent` gives the cells for quick answers their frame; without one, every question is answered by the edges.
  ObstacleMap(std::span<const Polygon> polygons, const Polygon* extent);

  std::span<const Obstacle> GetObstacles() const { return _obstacles; }

  // Calls visit(index) for edges that are seen from the point, stop something of `targetType` (0: anything) and whose
  // lines are nearer than the root of `rangeSq`. The visitor may lower the range.
  template <class Visit>
  void Walk(glm::vec2 point, float& rangeSq, uint32_t targetType, Visit&& visit) const {
    Walk(_root, point, rangeSq, targetType, visit);
  }

  // Whether nothing that stops `targetType` is near the point. A quick answer: false may also mean "not known".
  bool IsSurelyFree(glm::vec2 point, uint32_t targetType) const;

  // Whether a disc can go from one point to the other without touching an edge that stops something of `targetType`.
  bool IsVisible(glm::vec2 from, glm::vec2 to, float radius, uint32_t targetType) const {
    return IsVisible(_root, from, to, radius, targetType);
  }

  // Cuts a move short at the first edge in its way and lets it slide along, twice; the third edge stops it. Heeds the
  // `most` nearest edges. True when there was one; `from` is then where the last of them stopped it.
  bool Slide(glm::vec2& from, glm::vec2& to, uint32_t targetType, int most) const;

 private:
  int Build(std::vector<int> edges);
  int Cut(int edge, int by);
  void Fill(const Polygon& polygon);
  bool IsVisible(int node, glm::vec2 from, glm::vec2 to, float radius, uint32_t targetType) const;

  template <class Visit>
  void Walk(int node, glm::vec2 point, float& rangeSq, uint32_t targetType, Visit& visit) const {
    while (node >= 0) {
      const Obstacle& edge = _obstacles[node];
      const glm::vec2 end = _obstacles[edge.next].point;
      const float side = leftOf(edge.point, end, point);
      Walk(side >= 0 ? edge.left : edge.right, point, rangeSq, targetType, visit);
      if (side * side >= rangeSq * absSq(end - edge.point)) return;
      if (side < 0 && (targetType == 0 || edge.targetType & targetType)) visit(node);
      node = side >= 0 ? edge.right : edge.left;
    }
  }

  std::vector<Obstacle> _obstacles;
  int _root = -1;

  // One cell a unit, row by row; each holds whom the obstacles there stop, as a bit for each way to move.
  std::vector<uint8_t> _cells;
  glm::ivec2 _size{0};
  glm::ivec2 _offset{0};  // from a place in the world to its cell
};

}  // namespace RVO
