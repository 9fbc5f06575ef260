#include "engine/shape/Ways.h"

#include <algorithm>

namespace Engine {

namespace {

constexpr float BODY = 21;             // half the width that has to fit between two walls: no unit is wider
constexpr float STAND = 1.42f * BODY;  // the distance at which units go round a corner

// Whether there is room for a body all along.
bool isWide(const Area& area, glm::vec2 from, glm::vec2 to) {
  const glm::vec2 way = glm::normalize(to - from), side = BODY * glm::vec2(-way.y, way.x);
  return !area.IsBarred(from + side, to + side) && !area.IsBarred(from - side, to - side);
}

}  // namespace

Ways::Ways(const Area& area) : _area(&area) {
  for (const Outline& outline : area.GetOutlines())
    for (size_t i = 0; i < outline.size(); ++i) {
      const glm::vec2 point = outline[i], before = outline[(i + outline.size() - 1) % outline.size()],
                      after = outline[(i + 1) % outline.size()];
      const glm::vec2 in = glm::normalize(point - before), out = glm::normalize(after - point);
      if (in.x * out.y - in.y * out.x <= 0) continue;  // only corners that stick out have a way round them
      const glm::vec2 outward = glm::normalize(glm::vec2(in.y + out.y, -in.x - out.x));
      const glm::vec2 place = point + STAND * outward;
      (area.Contains(place) ? _narrow : _corners).push_back({point, outward, place});
    }

  const size_t count = _corners.size();
  _whole.resize(count);
  for (Goal& goal : _goals) goal.lengths.reserve(count);  // so that no question has to ask for memory
  _lengths.assign(count * count, INFINITY);
  for (size_t i = 0; i < count; ++i)
    for (size_t j = 0; j < i; ++j)
      if (isWide(area, _corners[i].place, _corners[j].place))
        Length(i, j) = Length(j, i) = glm::distance(_corners[i].place, _corners[j].place);
  _steps = _lengths;
  for (size_t by = 0; by < count; ++by)
    for (size_t i = 0; i < count; ++i) {
      const float first = Length(i, by);
      if (first == INFINITY) continue;
      for (size_t j = 0; j < count; ++j) Length(i, j) = std::min(Length(i, j), first + Length(by, j));
    }
  for (size_t i = 0; i < count; ++i) Length(i, i) = 0;
}

size_t Ways::FindNearest(glm::vec2 point) const {
  const auto distance = [point](const Corner& corner) { return glm::distance(corner.place, point); };
  return std::ranges::min_element(_corners, {}, distance) - _corners.begin();
}

const std::vector<float>& Ways::LengthsTo(glm::vec2 goal) const {
  for (const Goal& known : _goals)
    if (known.place == goal) return known.lengths;
  Goal& made = _goals[_nextGoal];
  _nextGoal = (_nextGoal + 1) % _goals.size();
  made.place = goal;
  made.lengths.assign(_corners.size(), INFINITY);
  bool isSeen = false;
  const auto goBy = [&](size_t corner) {
    isSeen = true;
    const float last = glm::distance(_corners[corner].place, goal);
    const float* lengths = &_lengths[corner * _corners.size()];
    for (size_t i = 0; i < _corners.size(); ++i) made.lengths[i] = std::min(made.lengths[i], lengths[i] + last);
  };
  for (size_t i = 0; i < _corners.size(); ++i)
    if (!_area->IsBarred(_corners[i].place, goal)) goBy(i);
  if (!isSeen) goBy(FindNearest(goal));
  return made.lengths;
}

glm::vec2 Ways::Find(glm::vec2 from, glm::vec2 to, float distance) const {
  const glm::vec2 next = FindNext(from, to, distance), way = next - from;
  // A body that touches a corner and heads across it would get stuck there. So it is led away from the corner first.
  const float blocked = 0.25f * distance * distance * glm::dot(way, way);
  for (const Corner& corner : _corners) {
    const glm::vec2 there = corner.point - from;
    if (glm::dot(there, there) >= distance * distance || glm::dot(there, way) <= 0) continue;
    const float aside = there.x * way.y - there.y * way.x;
    if (aside * aside < blocked) return corner.point + distance * corner.outward;
  }
  return next;
}

// Whether the straight way is barred by an edge, or by a gap that is too narrow for the body. A narrow gap right at its
// end doesn't count.
bool Ways::IsBarred(glm::vec2 from, glm::vec2 to, float distance) const {
  if (_area->IsBarred(from, to)) return true;
  const glm::vec2 way = to - from;
  const float length = glm::length(way), width = distance * 4 / 3;
  return std::ranges::any_of(_narrow, [&](const Corner& corner) {
    const glm::vec2 there = corner.point - from;
    const float along = glm::dot(there, way), aside = there.x * way.y - there.y * way.x;
    if (along <= 0 || along >= (length - distance) * length || std::abs(aside) >= width * length) return false;
    const glm::vec2 across = glm::vec2(-way.y, way.x) * (std::copysign(width, aside) / length);
    return _area->Contains(corner.point + across);
  });
}

glm::vec2 Ways::FindNext(glm::vec2 from, glm::vec2 to, float distance) const {
  if (_corners.empty() || !IsBarred(from, to, distance)) return to;
  const std::vector<float>& lengths = LengthsTo(to);
  const auto placeAt = [&](size_t corner) { return _corners[corner].point + distance * _corners[corner].outward; };
  // The way to a corner is measured to where this body would go round it: small ones pass closer to the corner than the
  // stored lengths assume.
  for (size_t i = 0; i < _corners.size(); ++i) _whole[i] = glm::distance(from, placeAt(i)) + lengths[i];
  while (true) {
    const auto shortest = std::ranges::min_element(_whole);
    if (*shortest == INFINITY) return placeAt(FindNearest(from));  // it stands in a wall, and sees no corner
    const size_t corner = shortest - _whole.begin();
    *shortest = INFINITY;
    if (IsBarred(from, _corners[corner].place, distance)) continue;
    if (glm::distance(from, placeAt(corner)) >= distance) return placeAt(corner);
    // A body that is at the corner already heads for the next one.
    const float* steps = &_steps[corner * _corners.size()];
    size_t next = corner;
    for (size_t i = 0; i < _corners.size(); ++i)
      if (steps[i] + lengths[i] <= lengths[corner] * 1.0001f) next = i;
    return next == corner ? to : placeAt(next);
  }
}

}  // namespace Engine
