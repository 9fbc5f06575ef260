#pragma once
// An ordered set that knows whether somebody is walking it, so that changes can wait until the end of that. Take it
// where those who are called on a walk join or leave.
//
//   for (const Entity unit : set.GetEnumerator()) …

#include <set>

namespace Core {

template <class T>
class InspectedHashSet : public std::set<T> {
 public:
  class Enumerator {
   public:
    explicit Enumerator(const InspectedHashSet& set) : _set(set) { ++_set._enumeratorsActive; }
    ~Enumerator() { --_set._enumeratorsActive; }
    Enumerator(const Enumerator&) = delete;
    auto begin() const { return _set.begin(); }
    auto end() const { return _set.end(); }

   private:
    const InspectedHashSet& _set;
  };

  InspectedHashSet() = default;
  InspectedHashSet(const InspectedHashSet&) = delete;

  Enumerator GetEnumerator() const { return Enumerator(*this); }
  // Other ways to walk it don't count.
  bool IsEnumerated() const { return _enumeratorsActive > 0; }

 private:
  mutable int _enumeratorsActive = 0;
};

}  // namespace Core
