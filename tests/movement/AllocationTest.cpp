// A steady step must not ask for memory: on phones that is what makes a game stutter.

#ifndef __SANITIZE_ADDRESS__  // which counts on its own operators

#include <gtest/gtest.h>

#include "Field.h"

namespace {

std::atomic<int> allocations = 0;

}  // namespace

// The compiler can't see that these belong together once it has put them in place.
#pragma GCC diagnostic ignored "-Wmismatched-new-delete"

void* operator new(size_t size) {
  ++allocations;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

namespace Systems {
namespace {

TEST(SteadyStep, AllocatesNothing) {
  Field field("Maps/Laboratory");
  field.AddPlayer({-250, 20});  // behind a wall
  for (int i = 0; i < 100; ++i) field.AddEnemy({60 * (i % 10) - 300, 60 * (i / 10) - 300});
  // Threads get their workspaces with their first job, whenever that is.
  int fewest = INT_MAX;
  for (int i = 0; i < 10 && fewest > 0; ++i) {
    const int before = allocations;
    field.Live(3);
    fewest = std::min(fewest, allocations - before);
  }
  EXPECT_EQ(fewest, 0);
}

TEST(Recorder, KeepsPlacesWithoutAllocating) {
  World world;
  EntityCommandRecorder recorder;
  const Entity arrow = world.CreateEntity();
  const auto record = [&] {
    recorder.Record(arrow).Set(Position::Of({1, 2})).Set(MovementTarget::Point({3, 4}));
    recorder.Execute();
    return allocations.load();
  };
  record();
  EXPECT_EQ(record(), record());
}

}  // namespace
}  // namespace Systems

#endif
