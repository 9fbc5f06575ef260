#include "worlds/WorldManager.h"

#include <gtest/gtest.h>

#include "data/SceneLinks.h"
#include "engine/Errors.h"
#include "engine/Log.h"
#include "engine/loop/Loop.h"
#include "engine/scene/Scene.h"
#include "worlds/SceneObjectPool.h"

namespace Managers {
namespace {

struct Number {
  int value{};
};
struct Posted {
  int value{};
};
struct IService {
  virtual ~IService() = default;
};

struct CountingSystem final : Norvec::ISystem {
  explicit CountingSystem(World& world) : world(world) {}
  void Run(float) override { ++world.Get<Number>().value; }
  World& world;
};

struct Builder final : WorldManager {
  Builder() : WorldManager(Global::Worlds::GAME) {}
  void ConstructSingletons() override {
    SetMissing<Number>({5});
    _messageQueue.PostponePublish(Posted{1});
  }
  void ConstructServices() override { AddService<IService>(std::make_shared<IService>()); }
  std::vector<std::unique_ptr<Norvec::ISystem>> ConstructFixedUpdateSystems() override {
    std::vector<std::unique_ptr<Norvec::ISystem>> systems;
    systems.push_back(Norvec::Make<CountingSystem>(*GetWorld()));
    return systems;
  }
};

TEST(WorldManager, BuildsRunsAndForgetsItsWorld) {
  Engine::Loop loop(Engine::Loop::Pace::Driven);
  std::string log;
  Subscription posted;
  const auto worlds = WorldManager::SubscribeWorld(Global::Worlds::GAME, [&](World* world) {
    log += world ? "built " : "gone ";
    if (world) posted = world->Subscribe<Posted>([&](const Posted&) { log += "posted "; });
  });
  Builder builder;
  EXPECT_EQ(WorldManager::GetWorld(Global::Worlds::GAME), nullptr);
  builder.FixedUpdate(1);
  builder.Create();
  EXPECT_EQ(log, "");
  builder.Construct();
  EXPECT_EQ(std::exchange(log, {}), "built posted ");
  builder.FixedUpdate(1);
  builder.Stop();
  builder.FixedUpdate(1);
  builder.Resume();
  builder.FixedUpdate(1);
  EXPECT_EQ(WorldManager::Get<Number>(Global::Worlds::GAME).value, 7);
  EXPECT_NE(builder.GetService<IService>(), nullptr);

  const Engine::Ref<Engine::SceneObject> view = &Engine::CreateObject("view");
  const Data::Entity unit = builder.GetWorld()->CreateEntity();
  unit.Set(Data::Components::ScenoComponent::Of(*view));
  unit.Disable();
  builder.DisposeInternals(true);
  EXPECT_EQ(log, "gone ");
  EXPECT_FALSE(view || unit.IsAlive());
}

TEST(WorldManager, GoesThoughAListenerFails) {
  bool isHeard = false;
  std::vector<Subscription> listeners;
  const Engine::LogCapture log;
  {
    Builder builder;
    for (const bool fails : {true, false})
      listeners.push_back(builder.Subscribe([&isHeard, fails](const World* world) {
        if (!world && fails) throw Engine::Error("nobody tells me");
        isHeard |= !world;
      }));
    builder.Create();
    builder.Construct();
  }
  EXPECT_TRUE(isHeard);
  ASSERT_EQ(log.lines.size(), 1u);
  EXPECT_EQ(log.lines[0].text, "nobody tells me");
}

TEST(SceneObjectPool, GivesBackInTheOrderOfReturn) {
  Engine::Loop loop(Engine::Loop::Pace::Driven);
  Engine::SceneObject& original = Engine::CreateObject("original");
  SceneObjectPool pools;
  const auto pool = std::make_shared<PoolContainerAdapter>(Engine::CreateObject("container"));
  pools.RegisterPool(original, pool);
  EXPECT_THROW(pools.RegisterPool(original, pool), Engine::ArgumentError);
  EXPECT_EQ(pool->TryGetObject(), nullptr);
  Engine::SceneObject &first = takeOrMake(*pool, original), &second = takeOrMake(*pool, original);
  pool->Pool(&second);
  pool->Pool(&first);
  EXPECT_FALSE(first.IsActive());
  EXPECT_EQ(pools.TryGetPool(original)->TryGetObject(), &second);
  Destroy(first);
  EXPECT_EQ(pool->TryGetObject(), nullptr);
  EXPECT_THROW(pool->Pool(nullptr), Engine::InvalidOperationError);
}

}  // namespace
}  // namespace Managers
