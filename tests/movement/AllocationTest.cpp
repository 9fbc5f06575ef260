// A steady step must not ask for memory: on phones that is what makes a game stutter.

#include <gtest/gtest.h>

#include "../Allocations.h"
#include "Field.h"
#include "engine/draw/SpriteRenderer.h"
#include "worlds/SceneObjectPool.h"

namespace Systems {
namespace {

TEST(SteadyStep, AllocatesNothing) {
  Field field("Maps/Laboratory");
  field.AddPlayer({-250, 20});  // behind a wall
  for (int i = 0; i < 100; ++i) field.AddEnemy({60 * (i % 10) - 300, 60 * (i / 10) - 300});
  // Threads get their workspaces with their first job, whenever that is.
  int64_t fewest = INT_MAX;
  for (int i = 0; i < 10 && fewest > 0; ++i) {
    const int64_t before = allocations;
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

TEST(Pool, TakesAndGivesWithoutAllocating) {
  Engine::Loop loop(Engine::Loop::Pace::Driven);
  Managers::PoolContainerAdapter pool(Engine::CreateObject("pool"));
  Engine::SceneObject& shot = Engine::CreateObject("shot");
  shot.AddComponent<Engine::SpriteRenderer>();
  Engine::CreateObject("shadow", &shot).AddComponent<Engine::SpriteRenderer>();
  loop.Step();
  const auto reuse = [&] {
    for (int i = 0; i < 100; ++i) {
      pool.Pool(&shot);
      pool.TryGetObject();
    }
    return allocations.load();
  };
  reuse();
  EXPECT_EQ(reuse(), reuse());
}

}  // namespace
}  // namespace Systems
