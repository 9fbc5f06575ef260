#pragma once
// Counts how often the program asks for memory. One file of a program may include this. Under the address sanitizer,
// which needs the operators for itself, nothing is counted.

#include <atomic>
#include <cstdlib>
#include <new>

inline std::atomic<int64_t> allocations = 0;

#ifndef __SANITIZE_ADDRESS__

// Inlined, they would look to the compiler as if they didn't belong together.
[[gnu::noinline]] void* operator new(size_t size) {
  ++allocations;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept { std::free(memory); }

#endif
