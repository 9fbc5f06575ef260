#pragma once
// Entries of one's own laid over a dictionary that belongs to somebody else: they hide its entries with the same keys,
// and whatever is changed here leaves it as it is. Take it to try changes on a table that others read.

#include <functional>
#include <map>

namespace Core {

template <class K, class V>
class CompositeDictionary {
 public:
  using Dictionary = std::map<K, V>;

  // `linked` is called for each look-up.
  explicit CompositeDictionary(std::function<const Dictionary&()> linked) : _linked(std::move(linked)) {}

  const V* Find(const K& key) const {
    if (const auto own = _own.find(key); own != _own.end()) return &own->second;
    const Dictionary& linked = _linked();
    const auto other = linked.find(key);
    return other == linked.end() ? nullptr : &other->second;
  }
  void Set(const K& key, V value) { _own.insert_or_assign(key, std::move(value)); }
  bool Remove(const K& key) { return _own.erase(key) > 0; }
  void Clear() { _own.clear(); }

  // What is to be seen, by key.
  Dictionary ToDictionary() const {
    Dictionary all = _own;
    all.insert(_linked().begin(), _linked().end());
    return all;
  }

 private:
  Dictionary _own;
  std::function<const Dictionary&()> _linked;
};

}  // namespace Core
