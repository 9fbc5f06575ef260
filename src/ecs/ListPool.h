#pragma once
// Lists and sets for the length of a call, taken from a pool and given back with all their room, so that repeated work
// allocates nothing. Any thread may claim.
//
//   const auto near = ListPool<Entity>::Claim(units | std::views::filter(isNear));
//   for (const Entity unit : *near) …

#include <mutex>
#include <ranges>
#include <unordered_set>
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

  C& operator*() { return _collection; }
  const C& operator*() const { return _collection; }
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
    for (auto&& element : source) list->push_back(std::forward<decltype(element)>(element));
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

// For membership only: the order in which a set is walked is not fixed.
template <class T>
struct HashSetPool {
  using Set = std::unordered_set<T, Engine::KeyHash, Engine::KeyEqual>;

  static Pooled<Set> Claim(size_t capacity = 0) { return Pooled<Set>(capacity); }
  template <std::ranges::input_range R>
  static Pooled<Set> Claim(R&& source) {
    Pooled<Set> set = Claim();
    for (auto&& element : source) set->insert(std::forward<decltype(element)>(element));
    return set;
  }
};

}  // namespace Core
