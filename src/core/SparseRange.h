#pragma once
// Slots 0 to size - 1, some of which turn out to be unusable. `range[i]` is the i-th usable one; after the last it
// starts over. So as many things as there are slots can share the usable ones.

#include <algorithm>
#include <numeric>
#include <vector>

#include "engine/Errors.h"

namespace Core {

class SparseRange {
 public:
  explicit SparseRange(int size) : _size(size) { Clear(); }

  // Makes every slot usable.
  void Clear() {
    _usable.resize(static_cast<size_t>(_size));
    std::iota(_usable.begin(), _usable.end(), 0);
  }
  void AddHoleIndex(int slot) {
    const auto [first, last] = std::equal_range(_usable.begin(), _usable.end(), slot);
    _usable.erase(first, last);
  }

  int Size() const { return _size; }
  int HolesLength() const { return _size - static_cast<int>(_usable.size()); }
  bool IsFull() const { return HolesLength() == 0; }
  bool IsEmpty() const { return _usable.empty() && _size > 0; }
  float FillRatio() const { return IsFull() ? 1 : static_cast<float>(_usable.size()) / static_cast<float>(_size); }

  int operator[](int index) const {
    if (index < 0 || index >= _size) throw Engine::OutOfRangeError("Index is outside of the range");
    if (_usable.empty()) throw Engine::InvalidOperationError("No slot of the range is usable");
    return _usable[static_cast<size_t>(index) % _usable.size()];
  }
  std::vector<int> GetHolesIndexes() const {
    std::vector<int> holes;
    for (int slot = 0; slot < _size; ++slot)
      if (!std::binary_search(_usable.begin(), _usable.end(), slot)) holes.push_back(slot);
    return holes;
  }

 private:
  int _size;
  std::vector<int> _usable;  // ascending
};

}  // namespace Core
