#pragma once
// Where colliders are, roughly: a plane cut into squares, each with a list of the things whose boxes reach into it.
// Asking costs the squares on the way and what is listed there.

#include <algorithm>
#include <climits>
#include <unordered_map>
#include <vector>

#include <glm/common.hpp>
#include <glm/vec2.hpp>

namespace Engine {

class Grid {
 public:
  static constexpr float CELL = 64;

  class Entry {
   public:
    Entry() = default;
    Entry(const Entry&) = delete;
    Entry& operator=(const Entry&) = delete;

   private:
    friend class Grid;
    bool _isListed = false;
    bool _isLarge = false;
    glm::ivec2 _first, _last;  // cells
    uint32_t _visit = 0;       // the last walk that met it
  };

  // Lists the entry with its box, or moves it.
  void Put(Entry& entry, glm::vec2 min, glm::vec2 max);
  void Remove(Entry& entry);

  // Calls visit(entry) once for everything whose box may meet a box with these half sizes on its way.
  template <class Visit>
  void Walk(glm::vec2 from, glm::vec2 to, glm::vec2 halfSize, Visit visit) {
    ++_visit;
    const auto meet = [&](std::vector<Entry*>& entries) {
      for (size_t i = 0; i < entries.size(); ++i) {
        if (entries[i]->_visit == _visit) continue;
        entries[i]->_visit = _visit;
        visit(*entries[i]);
      }
    };
    meet(_large);
    const glm::ivec2 first = glm::max(_first, CellOf(glm::min(from, to) - halfSize));
    const glm::ivec2 last = glm::min(_last, CellOf(glm::max(from, to) + halfSize));
    for (int y = first.y; y <= last.y; ++y) {
      // The part of the way on which the box reaches into this row.
      float begin = 0, end = 1;
      if (const float rise = to.y - from.y; rise != 0) {
        const float low = (static_cast<float>(y) * CELL - halfSize.y - from.y) / rise;
        const float high = (static_cast<float>(y + 1) * CELL + halfSize.y - from.y) / rise;
        begin = std::clamp(std::min(low, high), 0.f, 1.f);
        end = std::clamp(std::max(low, high), 0.f, 1.f);
      }
      const float left = from.x + (to.x - from.x) * begin, right = from.x + (to.x - from.x) * end;
      const int lastX = std::min(last.x, CellOf({std::max(left, right) + halfSize.x, 0}).x);
      for (int x = std::max(first.x, CellOf({std::min(left, right) - halfSize.x, 0}).x); x <= lastX; ++x)
        if (const auto cell = _cells.find(Key({x, y})); cell != _cells.end()) meet(cell->second);
    }
  }

 private:
  static glm::ivec2 CellOf(glm::vec2 point);
  static uint64_t Key(glm::ivec2 cell) {
    return static_cast<uint64_t>(static_cast<uint32_t>(cell.x)) << 32 | static_cast<uint32_t>(cell.y);
  }

  std::unordered_map<uint64_t, std::vector<Entry*>> _cells;
  glm::ivec2 _first{INT_MAX}, _last{INT_MIN};  // cells that were ever used
  std::vector<Entry*> _large;                  // would fill too many cells
  uint32_t _visit = 0;
};

}  // namespace Engine
