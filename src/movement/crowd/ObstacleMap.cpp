#include "movement/crowd/ObstacleMap.h"

#include <numeric>

#include "movement/crowd/Agent.h"
#include "movement/crowd/NearestList.h"

namespace RVO {
namespace {

constexpr int CELL_MARGIN = 2;       // around the extent, in cells
constexpr float EDGE_REACH = 1.5f;   // cells so near to an edge belong to the obstacle
constexpr int MOVE_BITS_SHIFT = 16;  // a cell holds these two bits

// Between a mover and the wall that stopped it, and what there must be: less would be lost in rounding, and who stands
// on a wall is neither before nor behind it.
constexpr float GAP = 0.01f, LEAST_GAP = 0.001f;

// In double precision: on a large map the products of coordinates need it to tell "on the line" from "beside".
double sideOf(glm::dvec2 from, glm::dvec2 to, glm::dvec2 point) {
  const glm::dvec2 a = from - point, b = to - from;
  return a.x * b.y - a.y * b.x;
}

enum class Side { Left, Right, Both };

Side sideOfEdge(glm::vec2 from, glm::vec2 to, glm::vec2 begin, glm::vec2 end) {
  const double a = sideOf(from, to, begin), b = sideOf(from, to, end);
  if (a >= -RVO_EPSILON && b >= -RVO_EPSILON) return Side::Left;
  if (a <= RVO_EPSILON && b <= RVO_EPSILON) return Side::Right;
  return Side::Both;
}

// Which part of a move is done when it crosses an edge; nothing when it neither does nor ends right before it.
std::optional<float> crossingOf(glm::vec2 edgeBegin, glm::vec2 edgeEnd, glm::vec2 from, glm::vec2 to) {
  const glm::vec2 edge = edgeEnd - edgeBegin, move = to - from;
  const float slope = det(edge, move);
  if (slope == 0) return std::nullopt;
  const float alongMove = det(from - edgeBegin, edge) / slope, alongEdge = det(from - edgeBegin, move) / slope;
  const float last = 1 + LEAST_GAP * glm::length(edge) / std::abs(slope);
  // Edges count a little longer than they are, so that nobody slips out where two of them meet.
  const bool isMet = alongMove >= 0 && alongMove <= last && alongEdge >= -RVO_EPSILON && alongEdge <= 1 + RVO_EPSILON;
  return isMet ? std::optional(alongMove) : std::nullopt;
}

}  // namespace

float Polygon::DoubleArea() const {
  float sum = 0;
  for (size_t i = 0; i < vertices.size(); ++i) sum += det(vertices[i], vertices[(i + 1) % vertices.size()]);
  return std::abs(sum);
}

ObstacleMap::ObstacleMap(std::span<const Polygon> polygons, const Polygon* extent) {
  for (const Polygon& polygon : polygons) {
    const int start = static_cast<int>(_obstacles.size()), count = static_cast<int>(polygon.vertices.size());
    for (int i = 0; i < count; ++i) {
      const int next = (i + 1) % count, previous = (i + count - 1) % count;
      const glm::vec2 point = polygon.vertices[i], after = polygon.vertices[next];
      _obstacles.push_back({.point = point,
                            .direction = unit(after - point),
                            .next = start + next,
                            .previous = start + previous,
                            .targetType = polygon.targetType,
                            .convex = count == 2 || leftOf(polygon.vertices[previous], point, after) >= 0});
    }
  }
  std::vector<int> edges(_obstacles.size());
  std::iota(edges.begin(), edges.end(), 0);
  _root = Build(std::move(edges));

  if (!extent) return;
  glm::vec2 min = extent->vertices[0], max = min;
  for (const glm::vec2& vertex : extent->vertices) {
    min = glm::min(min, vertex);
    max = glm::max(max, vertex);
  }
  min -= CELL_MARGIN;
  _offset = glm::ivec2(-min);
  _size = glm::ivec2(glm::ceil(max + static_cast<float>(CELL_MARGIN) - min));
  _cells.assign(static_cast<size_t>(_size.x) * _size.y, 0);
  for (const Polygon& polygon : polygons) Fill(polygon);
}

int ObstacleMap::Build(std::vector<int> edges) {
  if (edges.empty()) return -1;
  const auto side = [this](int of, int by) {
    return sideOfEdge(_obstacles[by].point, _obstacles[_obstacles[by].next].point, _obstacles[of].point,
                      _obstacles[_obstacles[of].next].point);
  };
  // The edge whose line leaves the larger side smallest, and of those the one with the smaller other side.
  std::pair<size_t, size_t> best(edges.size(), edges.size());
  int root = edges[0];
  for (const int by : edges) {
    size_t left = 0, right = 0;
    const auto sizes = [&] { return std::pair(std::max(left, right), std::min(left, right)); };
    for (const int of : edges) {
      if (of == by) continue;
      const Side where = side(of, by);
      left += where != Side::Right;
      right += where != Side::Left;
      if (sizes() >= best) break;
    }
    if (sizes() >= best) continue;
    best = sizes();
    root = by;
  }

  std::vector<int> left, right;
  for (const int edge : edges) {
    if (edge == root) continue;
    const Side where = side(edge, root);
    if (where == Side::Both) {
      const glm::vec2 from = _obstacles[root].point, to = _obstacles[_obstacles[root].next].point;
      const bool beginsLeft = sideOf(from, to, _obstacles[edge].point) > 0;
      const int rest = Cut(edge, root);
      (beginsLeft ? left : right).push_back(edge);
      (beginsLeft ? right : left).push_back(rest);
    } else {
      (where == Side::Left ? left : right).push_back(edge);
    }
  }
  edges = {};
  const int leftRoot = Build(std::move(left)), rightRoot = Build(std::move(right));
  _obstacles[root].left = leftRoot;
  _obstacles[root].right = rightRoot;
  return root;
}

// Divides an edge where the line of another one crosses it; returns the second part.
int ObstacleMap::Cut(int edge, int by) {
  const glm::dvec2 from = _obstacles[by].point, line = glm::dvec2(_obstacles[_obstacles[by].next].point) - from;
  const int next = _obstacles[edge].next;
  const glm::dvec2 begin = _obstacles[edge].point, end = _obstacles[next].point;
  const auto cross = [](glm::dvec2 a, glm::dvec2 b) { return a.x * b.y - a.y * b.x; };
  const double part = cross(line, begin - from) / cross(line, begin - end);

  const int rest = static_cast<int>(_obstacles.size());
  Obstacle second = _obstacles[edge];
  second.point = begin + (end - begin) * part;
  second.previous = edge;
  second.convex = true;
  _obstacles.push_back(second);
  _obstacles[edge].next = rest;
  _obstacles[next].previous = rest;
  return rest;
}

void ObstacleMap::Fill(const Polygon& polygon) {
  const auto bits = static_cast<uint8_t>((polygon.targetType & TARGET_TYPE_OBSTACLE_MASK) >> MOVE_BITS_SHIFT);
  const auto mark = [&](int y, float from, float to) {
    const int first = std::max(0, static_cast<int>(std::ceil(std::clamp(from, -1.f, static_cast<float>(_size.x)))));
    const int last =
        std::min(_size.x - 1, static_cast<int>(std::floor(std::clamp(to, -1.f, static_cast<float>(_size.x)))));
    for (int x = first; x <= last; ++x) _cells[static_cast<size_t>(y) * _size.x + x] |= bits;
  };

  std::vector<glm::vec2> corners;
  float area = 0;
  for (size_t i = 0; i < polygon.vertices.size(); ++i) {
    corners.push_back(polygon.vertices[i] + glm::vec2(_offset));
    area += det(polygon.vertices[i], polygon.vertices[(i + 1) % polygon.vertices.size()]);
  }
  std::vector<float> crossings;
  for (int y = 0; y < _size.y; ++y) {
    const auto height = static_cast<float>(y);
    crossings.clear();
    for (size_t i = 0; i < corners.size(); ++i) {
      glm::vec2 low = corners[i], high = corners[(i + 1) % corners.size()];
      if (low.y > high.y) std::swap(low, high);
      if (low.y <= height && height < high.y)
        crossings.push_back(low.x + (high.x - low.x) * (height - low.y) / (high.y - low.y));
      // The strip along the edge, as wide as this row sees it.
      if (height < low.y - EDGE_REACH || height > high.y + EDGE_REACH) continue;
      const float rise = high.y - low.y;
      const float a = rise > 0 ? std::clamp((height - EDGE_REACH - low.y) / rise, 0.f, 1.f) : 0.f;
      const float b = rise > 0 ? std::clamp((height + EDGE_REACH - low.y) / rise, 0.f, 1.f) : 1.f;
      const float x1 = low.x + (high.x - low.x) * a, x2 = low.x + (high.x - low.x) * b;
      mark(y, std::min(x1, x2) - EDGE_REACH, std::max(x1, x2) + EDGE_REACH);
    }
    std::sort(crossings.begin(), crossings.end());
    if (area < 0) {  // the outside is filled
      crossings.insert(crossings.begin(), -1);
      crossings.push_back(static_cast<float>(_size.x));
    }
    for (size_t i = 0; i + 1 < crossings.size(); i += 2) mark(y, crossings[i], crossings[i + 1]);
  }
}

bool ObstacleMap::IsSurelyFree(glm::vec2 point, uint32_t targetType) const {
  const glm::vec2 cell = glm::roundEven(point + glm::vec2(_offset));
  if (!(cell.x >= 0 && cell.y >= 0 && cell.x < static_cast<float>(_size.x) && cell.y < static_cast<float>(_size.y)))
    return false;
  const uint32_t bits = _cells[static_cast<size_t>(cell.y) * _size.x + static_cast<size_t>(cell.x)];
  return (bits << MOVE_BITS_SHIFT & targetType) == 0;
}

bool ObstacleMap::IsVisible(int node, glm::vec2 from, glm::vec2 to, float radius, uint32_t targetType) const {
  if (node < 0) return true;
  const Obstacle& edge = _obstacles[node];
  const glm::vec2 end = _obstacles[edge.next].point;
  const auto see = [&](int side) { return IsVisible(side, from, to, radius, targetType); };
  const float fromSide = leftOf(edge.point, end, from), toSide = leftOf(edge.point, end, to);
  const float reachSq = radius * radius * absSq(end - edge.point);
  const bool bothAreFar = fromSide * fromSide >= reachSq && toSide * toSide >= reachSq;
  if (fromSide >= 0 && toSide >= 0) return see(edge.left) && (bothAreFar || see(edge.right));
  if (fromSide <= 0 && toSide <= 0) return see(edge.right) && (bothAreFar || see(edge.left));
  if (fromSide < 0 && edge.targetType & targetType) {
    const float begins = leftOf(from, to, edge.point), ends = leftOf(from, to, end);
    const float waySq = radius * radius * absSq(to - from);
    if (begins * ends < 0 || begins * begins <= waySq || ends * ends <= waySq) return false;
  }
  return see(edge.left) && see(edge.right);
}

bool ObstacleMap::Slide(glm::vec2& from, glm::vec2& to, uint32_t targetType, int most) const {
  thread_local NearestList near;
  near.Reset(most);
  const float range = glm::distance(from, to) + LEAST_GAP;
  float rangeSq = range * range;
  Walk(from, rangeSq, targetType, [&](int index) {
    const Obstacle& edge = _obstacles[index];
    const float distanceSq = distSqPointLineSegment(edge.point, _obstacles[edge.next].point, from);
    if (distanceSq <= rangeSq) near.Offer(index, distanceSq, rangeSq);
  });

  // The first edge on the way, apart from the one that it slides along.
  const auto findBarrier = [&](int along, float& part) {
    int barrier = -1;
    part = std::numeric_limits<float>::infinity();
    for (const auto& [index, distance] : near) {
      const Obstacle& edge = _obstacles[index];
      const auto crossing = crossingOf(edge.point, _obstacles[edge.next].point, from, to);
      if (index == along || !crossing || *crossing >= part) continue;
      barrier = index;
      part = *crossing;
    }
    return barrier;
  };
  int crossed = -1;
  for (int turn = 0; turn < 3 && to != from; ++turn) {
    float part;
    const int barrier = findBarrier(crossed, part);
    if (barrier < 0) break;
    crossed = barrier;
    const Obstacle& edge = _obstacles[barrier];
    const glm::vec2 side = _obstacles[edge.next].point - edge.point, crossing = from + part * (to - from);
    const glm::vec2 away = turnRight(edge.direction);
    // Not further back than it came from, where another wall may stand.
    const float gap = glm::dot(from - crossing, away);
    if (gap > GAP) from = glm::mix(crossing, from, GAP / gap);
    if (gap < LEAST_GAP) from += away * (LEAST_GAP - gap);
    to = turn < 2 ? from + side * (glm::dot(side, to - from) / absSq(side)) : from;
  }
  return crossed >= 0;
}

}  // namespace RVO
