#pragma once
// Memory for small things that come and go in every step: it goes back to a pool, not to the system, so that a steady
// step allocates nothing. Any thread may use it.

#include <memory_resource>
#include <vector>

namespace Engine {

inline std::pmr::memory_resource& pooledMemory() {
  static auto& all = *new std::pmr::synchronized_pool_resource;  // the last ones may go after the end of main
  return all;
}

template <class T>
struct PoolAllocator {
  using value_type = T;

  PoolAllocator() = default;
  template <class U>
  PoolAllocator(const PoolAllocator<U>&) {}

  T* allocate(size_t count) { return static_cast<T*>(pooledMemory().allocate(count * sizeof(T), alignof(T))); }
  void deallocate(T* memory, size_t count) { pooledMemory().deallocate(memory, count * sizeof(T), alignof(T)); }
  bool operator==(const PoolAllocator&) const = default;
};

template <class T>
using PooledList = std::vector<T, PoolAllocator<T>>;

}  // namespace Engine
