#pragma once
// A filled region of the plane, bounded by straight edges, that answers questions about points, ways and round bodies.
// Its edges stand in a tree, so an answer costs what is near the question, not what the whole map holds.

#include <span>
#include <vector>

#include <glm/vec2.hpp>

namespace Engine {

// The corners of a closed line.
using Outline = std::vector<glm::vec2>;

// Twice the area inside; negative for clockwise outlines.
float signedArea(const Outline& outline);

class Area {
 public:
  Area() = default;
  // Filled where an odd number of outlines surround a point: an outline within another is a hole.
  explicit Area(std::span<const Outline> outlines);

  // Where at least one of the shapes is filled. Corners of different shapes that are nearer than `join` become one, so
  // that obstacles drawn side by side leave no cracks between them.
  static Area Union(std::span<const std::vector<Outline>> shapes, float join = 0);

  bool IsEmpty() const { return _edges.empty(); }
  bool Contains(glm::vec2 point) const;
  // Whether the way meets the area, and where first; a way that begins inside meets it at once.
  bool Meets(glm::vec2 from, glm::vec2 to, glm::vec2& hit) const;
  bool IsBarred(glm::vec2 from, glm::vec2 to) const;  // by an edge between them
  // False when an upright ellipse with these half axes touches the area; `wayOut` is then the short way out of it.
  bool IsClear(glm::vec2 centre, glm::vec2 halfAxes, glm::vec2& wayOut) const;
  // The corners within the radius, nearest first, as many as fit; returns their number.
  int FindCorners(glm::vec2 point, float radius, std::span<glm::vec2> corners) const;

  // The outlines as they bound the area, which lies to the left of every edge.
  const std::vector<Outline>& GetOutlines() const { return _outlines; }

 private:
  struct Edge {
    glm::vec2 from, to;
    int outline, corner;  // where it begins
  };
  struct Node {
    glm::vec2 min, max;
    int begin, end;  // edges
    int right = 0;   // the second child, the first one follows the node; 0 for leaves
  };
  int Build(int begin, int end);
  // The first edge on the way, none when it is free. `part` says how much of the way is left until there.
  const Edge* FindBarrier(glm::vec2 from, glm::vec2 to, float& part) const;
  // Calls visit(edge) for the edges of all boxes that enter(min, max) lets pass.
  template <class Enter, class Visit>
  void Walk(Enter enter, Visit visit) const;

  std::vector<Outline> _outlines;
  std::vector<Edge> _edges;
  std::vector<Node> _nodes;
};

}  // namespace Engine
