#include "engine/shape/Grid.h"

namespace Engine {
namespace {

constexpr int MOST_CELLS = 64;  // of one entry

}  // namespace

glm::ivec2 Grid::CellOf(glm::vec2 point) {
  // Far beyond any map, and still safe as a whole number.
  return glm::ivec2(glm::floor(glm::clamp(point / CELL, glm::vec2(-1e6f), glm::vec2(1e6f))));
}

void Grid::Put(Entry& entry, glm::vec2 min, glm::vec2 max) {
  const glm::ivec2 first = CellOf(min), last = CellOf(max), size = last - first + 1;
  const bool isLarge = size.x > MOST_CELLS || size.y > MOST_CELLS || size.x * size.y > MOST_CELLS;
  if (entry._isListed && entry._isLarge == isLarge && (isLarge || (entry._first == first && entry._last == last)))
    return;
  Remove(entry);
  entry._isListed = true;
  entry._isLarge = isLarge;
  entry._first = first;
  entry._last = last;
  if (isLarge) {
    _large.push_back(&entry);
    return;
  }
  _first = glm::min(_first, first);
  _last = glm::max(_last, last);
  for (int y = first.y; y <= last.y; ++y)
    for (int x = first.x; x <= last.x; ++x) _cells[Key({x, y})].push_back(&entry);
}

void Grid::Remove(Entry& entry) {
  if (!entry._isListed) return;
  entry._isListed = false;
  if (entry._isLarge) {
    std::erase(_large, &entry);
    return;
  }
  for (int y = entry._first.y; y <= entry._last.y; ++y)
    for (int x = entry._first.x; x <= entry._last.x; ++x) std::erase(_cells[Key({x, y})], &entry);
}

}  // namespace Engine
