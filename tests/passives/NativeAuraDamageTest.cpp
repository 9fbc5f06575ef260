#include "passives/NativeAuraDamageSystem.h"

#include <gtest/gtest.h>

#include "../Body.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/loop/Clock.h"
#include "engine/loop/Loop.h"

namespace Systems {
namespace {

using namespace Data::Messages;

// A player with a single spark that hangs in the air around it, and units beside that.
struct AuraTest : testing::Test {
  AuraTest() {
    world.Set<RecordManager>(std::make_shared<RecordManager>());
    auto& sparks = Engine::CreateObject("sparks").AddComponent<Engine::ParticleSystem>();
    sparks.burst = 1;
    sparks.rate = 0;
    sparks.speed = {0, 0};
    sparks.duration = sparks.lifetime[0] = sparks.lifetime[1] = 100;
    sparks.Simulate(0);
    touches = sparks.Triggered.Subscribe([&] { world.Publish(ParticleTriggerMessage{aura, &sparks.GetObject()}); });
    aura.Set<Aura>();
    aura.Set(Owner{player});
    aura.Set(NativeTriggerProvider{-1});
    aura.Set(ProjectileCollision::Get(1, 0, 0.25f));
    aura.Set(SceneRef<Engine::ParticleSystem>{&sparks});
    skill.Set<ParticlesAura>();
    skill.Set(Owner{player});
    skill.Set(TargetType{TargetType::ENEMY});
    system = Norvec::Make<NativeAuraDamageSystem>(world);
  }
  Entity AddUnit(uint32_t side, float x) {
    const Entity unit = world.CreateEntity();
    unit.Set(TargetType{side});
    Engine::SceneObject& object = Engine::CreateObject("unit");
    object.transform.SetPosition({x, 0, 0});
    auto& collider = object.AddComponent<Engine::SphereCollider>();
    collider.SetRadius(5);
    object.AddComponent<Body>().SetEntity(unit);
    unit.Set(Position::Of({x, 0}));
    unit.Set(SceneRef<Engine::Collider>{&collider});
    return unit;
  }
  Entity AddHandler(HandlerType type) {
    const Entity handler = world.CreateEntity();
    handler.Set<DataHandler>();
    handler.Set(ChildSkill{skill});
    handler.Set(type);
    return handler;
  }
  void Live(int steps) {
    for (int i = 0; i < steps; ++i) {
      loop.Step(Engine::Clock::fixedStep);
      system->Run(Engine::Clock::fixedStep);
    }
  }

  Engine::Loop loop{Engine::Loop::Pace::Driven};
  World world;
  const Entity player = world.CreateEntity(), aura = world.CreateEntity(), skill = world.CreateEntity();
  std::unique_ptr<ISystem> system;
  Engine::Subscription touches;
};

TEST_F(AuraTest, WhomASparkTouchesTakesAllThatTheSkillBrings) {
  const Entity enemy = AddUnit(TargetType::ENEMY, 3);
  AddUnit(TargetType::ENEMY, 50);
  AddUnit(TargetType::PLAYER, -3);
  const Entity blow = AddHandler(HandlerType::Damage);
  blow.Set(Attack{7});
  blow.Set(DamageType::Magical);
  const Entity slowness = AddHandler(HandlerType::ModifyStat);
  slowness.Set(Stat::Speed);
  slowness.Set(Bonus{-30, true});
  slowness.SetDisabled(Lifetime{2});
  std::vector<CreateMessage<MoveSpeedStatus>> slowed;
  const auto hearing = world.Subscribe<CreateMessage<MoveSpeedStatus>>([&](const auto& m) { slowed.push_back(m); });
  const auto payloads = world.GetEntities().With<Damage, Payload>().AsSet();

  Live(10);
  ASSERT_EQ(payloads->Count(), 1) << "once for as long as the protection holds";
  const Entity payload = payloads->GetEntities()[0];
  EXPECT_EQ(payload.Get<Target>().value, enemy);
  EXPECT_EQ(payload.Get<Source>().value, player);
  EXPECT_EQ(payload.Get<Damage>().amount, 7);
  ASSERT_EQ(slowed.size(), 1u);
  EXPECT_EQ(slowed[0].target, enemy);
  EXPECT_EQ(slowed[0].time, 2);

  const auto resets = world.GetEntities().With<ProjectileCollisionReset, Lifetime, Expiring>().AsSet();
  ASSERT_EQ(resets->Count(), 1);
  EXPECT_EQ(resets->GetEntities()[0].Get<Lifetime>().value, 0.25f);
  aura.Get<ProjectileCollision>().collided.Remove(enemy);
  Live(10);
  EXPECT_EQ(payloads->Count(), 2);
}

}  // namespace
}  // namespace Systems
