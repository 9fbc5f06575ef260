#pragma once
// A set and a map for some dozens of members, found by looking through them. They keep the order of arrival, so every
// walk and every save come out the same. Saves write a `ListMap` as a map.

#include <algorithm>
#include <vector>

#include "engine/ValueType.h"

namespace Core {

template <class T>
class ListSet {
 public:
  ListSet() = default;
  ListSet(std::initializer_list<T> members) {
    for (const T& member : members) Add(member);
  }

  // False when it was there already.
  bool Add(const T& member) {
    if (Contains(member)) return false;
    _members.push_back(member);
    return true;
  }
  bool Remove(const T& member) { return std::erase(_members, member) > 0; }
  template <class Test>
  size_t RemoveIf(Test&& test) {
    return std::erase_if(_members, std::forward<Test>(test));
  }
  bool Contains(const T& member) const { return std::find(begin(), end(), member) != end(); }
  void Clear() { _members.clear(); }
  int Count() const { return static_cast<int>(_members.size()); }
  bool IsEmpty() const { return _members.empty(); }
  auto begin() const { return _members.begin(); }
  auto end() const { return _members.end(); }
  bool operator==(const ListSet&) const = default;

  static void DescribeValue(Engine::ValueType& type) {
    Engine::Detail::describeList<ListSet, &ListSet::_members>(type);
  }

 private:
  std::vector<T> _members;
};

template <class K, class V>
class ListMap {
 public:
  struct Entry {
    SAVED(Entry)
    K key{};
    V value{};
    bool operator==(const Entry&) const = default;
  };

  ListMap() = default;
  ListMap(std::initializer_list<Entry> entries) : _entries(entries) {}  // each key once

  // Adds the key with a default value when it is new.
  V& operator[](const K& key) {
    if (V* value = Find(key)) return *value;
    return _entries.emplace_back(Entry{key, {}}).value;
  }
  V* Find(const K& key) {
    for (Entry& entry : _entries)
      if (entry.key == key) return &entry.value;
    return nullptr;
  }
  const V* Find(const K& key) const { return const_cast<ListMap*>(this)->Find(key); }
  bool Contains(const K& key) const { return Find(key) != nullptr; }
  // The value, or the default one for a missing key.
  V Get(const K& key) const {
    const V* value = Find(key);
    return value ? *value : V{};
  }
  bool Remove(const K& key) {
    return std::erase_if(_entries, [&](const Entry& entry) { return entry.key == key; }) > 0;
  }
  void Clear() { _entries.clear(); }
  int Count() const { return static_cast<int>(_entries.size()); }
  bool IsEmpty() const { return _entries.empty(); }
  auto begin() { return _entries.begin(); }
  auto end() { return _entries.end(); }
  auto begin() const { return _entries.begin(); }
  auto end() const { return _entries.end(); }
  bool operator==(const ListMap&) const = default;

  static void DescribeValue(Engine::ValueType& type) {
    Engine::Detail::describeList<ListMap, &ListMap::_entries>(type);
  }

 private:
  std::vector<Entry> _entries;
};

}  // namespace Core
