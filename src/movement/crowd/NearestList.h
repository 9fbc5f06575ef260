#pragma once
// The nearest few of all that were offered, nearest first. Distances may be squared, or below 0. Keeps its memory when
// it is used again.

#include <algorithm>
#include <vector>

namespace RVO {

class NearestList {
 public:
  struct Entry {
    int index;
    float distance;
  };

  void Reset(int capacity) {
    _count = 0;
    _capacity = std::max(capacity, 0);
    if (_entries.size() < static_cast<size_t>(_capacity)) _entries.resize(_capacity);
  }

  // Pushes out the farthest one when the list is full. From then on `range`, beyond which nothing needs to be
  // offered, follows the farthest.
  // `isBefore(a, b)` decides between two that are equally far.
  template <class Order = bool (*)(int, int)>
  void Offer(
      int index, float distance, float& range, const Order& isBefore = [](int, int) { return false; }) {
    if (_capacity == 0) return;
    const auto comesBefore = [&](const Entry& other) {
      return distance < other.distance || (distance == other.distance && isBefore(index, other.index));
    };
    if (_count == _capacity && !comesBefore(_entries[_count - 1])) return;
    int place = _count < _capacity ? _count++ : _count - 1;
    for (; place > 0 && comesBefore(_entries[place - 1]); --place) _entries[place] = _entries[place - 1];
    _entries[place] = {index, distance};
    if (_count == _capacity) range = _entries[_count - 1].distance;
  }

  const Entry* begin() const { return _entries.data(); }
  const Entry* end() const { return _entries.data() + _count; }
  int Count() const { return _count; }

 private:
  std::vector<Entry> _entries;
  int _count = 0;
  int _capacity = 0;
};

}  // namespace RVO
