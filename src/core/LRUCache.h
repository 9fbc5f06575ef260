#pragma once
// Remembers the values that were asked for last, and forgets the one that was not asked for the longest. Take it for
// what is slow to make, often wanted again, and too much to keep.

#include <list>
#include <unordered_map>
#include <utility>

#include "engine/Reflection.h"

namespace Core {

template <class K, class V>
class LRUCache {
 public:
  explicit LRUCache(size_t capacity) : _capacity(capacity) {}

  // Null when it isn't remembered; good until the next `Add`.
  V* Get(const K& key) {
    const auto found = _places.find(key);
    if (found == _places.end()) return nullptr;
    _entries.splice(_entries.end(), _entries, found->second);
    return &found->second->second;
  }
  V& Add(const K& key, V value) {
    if (V* known = Get(key)) return *known = std::move(value);
    if (_entries.size() >= _capacity && !_entries.empty()) {
      _places.erase(_entries.front().first);
      _entries.pop_front();
    }
    _entries.emplace_back(key, std::move(value));
    _places.emplace(key, std::prev(_entries.end()));
    return _entries.back().second;
  }
  void Clear() {
    _entries.clear();
    _places.clear();
  }

 private:
  using Entries = std::list<std::pair<K, V>>;  // the one asked for last is at the end

  size_t _capacity;
  Entries _entries;
  std::unordered_map<K, typename Entries::iterator, Engine::KeyHash, Engine::KeyEqual> _places;
};

}  // namespace Core
