#pragma once
// Lists and sets for the length of a call, taken from a pool and given back with all their room, so that repeated work
// allocates nothing. Any thread may claim.
//
//   for (const Entity unit : ListPool<Entity>::Claim(units | std::views::filter(isNear))) …

#include <bit>
#include <mutex>
#include <ranges>
#include <vector>

#include "engine/Reflection.h"

namespace Core {

namespace Detail {

template <class C>
class Pool {
 public:
  static C Take() {
    const std::scoped_lock guard(_lock);
    if (_idle.empty()) return {};
    C taken = std::move(_idle.back());
    _idle.pop_back();
    return taken;
  }
  static void Return(C&& collection) {
    collection.clear();
    const std::scoped_lock guard(_lock);
    _idle.push_back(std::move(collection));
  }

 private:
  static inline std::mutex _lock;
  static inline std::vector<C> _idle;  // the last one returned is the next one taken
};

}  // namespace Detail

// Owns a list or set until it goes out of sight.
template <class C>
class Pooled {
 public:
  explicit Pooled(size_t capacity) : _collection(Detail::Pool<C>::Take()), _isClaimed(true) {
    _collection.reserve(capacity);
  }
  Pooled(Pooled&& other) noexcept
      : _collection(std::move(other._collection)), _isClaimed(std::exchange(other._isClaimed, false)) {}
  ~Pooled() {
    if (_isClaimed) Detail::Pool<C>::Return(std::move(_collection));
  }

  auto begin() const { return _collection.begin(); }
  auto end() const { return _collection.end(); }
  C& operator*() & { return _collection; }
  const C& operator*() const& { return _collection; }
  const C& operator*() const&& = delete;  // it would outlive the claim
  C* operator->() { return &_collection; }
  const C* operator->() const { return &_collection; }

 private:
  C _collection;
  bool _isClaimed;
};

template <class T>
struct ListPool {
  using List = std::vector<T>;

  static Pooled<List> Claim(size_t capacity = 0) { return Pooled<List>(capacity); }
  // Filled in the order of the source, which may be a pipeline of views.
  template <std::ranges::input_range R>
  static Pooled<List> Claim(R&& source) {
    Pooled<List> list = Claim(sizeOf(source));
    if constexpr (std::ranges::contiguous_range<R>) {
      list->assign(std::ranges::begin(source), std::ranges::end(source));
    } else {
      for (auto&& element : source) list->push_back(std::forward<decltype(element)>(element));
    }
    return list;
  }

 private:
  template <class R>
  static size_t sizeOf(R& source) {
    if constexpr (std::ranges::sized_range<R>) {
      return std::ranges::size(source);
    } else {
      return 8;
    }
  }
};

// Finds its members fast, walks them in the order of their arrival, and keeps its memory when it is cleared.
template <class T>
class HashSet {
 public:
  // False when it was there already.
  bool Add(const T& member) {
    if (Contains(member)) return false;
    reserve(_members.size() + 1);
    _places[PlaceOf(member)] = static_cast<int>(_members.size());
    _members.push_back(member);
    return true;
  }
  bool Contains(const T& member) const { return !_members.empty() && _places[PlaceOf(member)] != FREE; }
  int Count() const { return static_cast<int>(_members.size()); }
  auto begin() const { return _members.begin(); }
  auto end() const { return _members.end(); }

  void reserve(size_t count) {
    if (count * 2 <= _places.size()) return;
    _places.assign(std::bit_ceil(count * 2), FREE);
    for (size_t i = 0; i < _members.size(); ++i) _places[PlaceOf(_members[i])] = static_cast<int>(i);
  }
  void clear() {
    _members.clear();
    std::fill(_places.begin(), _places.end(), FREE);
  }

 private:
  static constexpr int FREE = -1;

  // Where the member stands, or would stand.
  size_t PlaceOf(const T& member) const {
    const size_t last = _places.size() - 1;  // one less than a power of two
    size_t place = Engine::hashOf(member) & last;
    while (_places[place] != FREE && !Engine::equal(_members[_places[place]], member)) place = (place + 1) & last;
    return place;
  }

  std::vector<T> _members;
  std::vector<int> _places;  // indices of members, by hash; never more than half full
};

template <class T>
struct HashSetPool {
  static Pooled<HashSet<T>> Claim(size_t capacity = 0) { return Pooled<HashSet<T>>(capacity); }
  template <std::ranges::input_range R>
  static Pooled<HashSet<T>> Claim(R&& source) {
    Pooled<HashSet<T>> set = Claim();
    for (const auto& element : source) set->Add(element);
    return set;
  }
};

}  // namespace Core
