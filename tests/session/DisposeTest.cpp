#include "session/DisposeSystem.h"

#include <gtest/gtest.h>

#include "assets/Passives.h"
#include "data/Interactions.h"
#include "data/ModifierManager.h"
#include "data/SceneLinks.h"
#include "data/SharedStates.h"
#include "engine/loop/Loop.h"
#include "worlds/ComponentSystems.h"
#include "worlds/SceneObjectPool.h"

namespace Systems {
namespace {

using namespace Data::Messages;

struct SlowProjectile final : Engine::Component, IProjectile {
  void Setup(IAnimationContainer&, const Assets::Projectiles::Settings&) override {}
  void Begin() override {}
  bool End() override { return isDone; }
  bool isDone = false;
  EDITOR(SlowProjectile, Component)
};

struct DisposeTest : testing::Test {
  DisposeTest() { world.Set<Norvec::RecordManager>(std::make_shared<Norvec::RecordManager>()); }
  Entity Make() { return world.CreateEntity(); }
  void Dispose(Entity entity) {
    if (!system) system = std::make_unique<DisposeSystem>(world);
    entity.Set<Disposing>();
    system->Run(0.02f);
  }

  Engine::Loop loop{Engine::Loop::Pace::Driven};
  World world;
  std::unique_ptr<DisposeSystem> system;
};

TEST_F(DisposeTest, TakesAlongAllThatDepends) {
  const Entity unit = Make(), skill = Make(), child = Make(), grandchild = Make(), status = Make(), sound = Make();
  const Entity container = Make(), payload = Make(), inner = Make(), stranger = Make();
  skill.Set(Owner{unit});
  child.Set(ChildSkill{skill});
  grandchild.Set(ChildSkill{child});
  status.Set(Owner{unit});
  sound.Set(Owner{status});
  container.Set(PayloadContainer{skill});
  payload.Set(Payload{container});
  payload.Set(PayloadContainer{skill});
  inner.Set(Payload{payload});
  stranger.Set(Owner{stranger});
  Dispose(unit);
  for (const Entity gone : {unit, skill, child, grandchild, status, sound}) EXPECT_FALSE(gone.IsAlive());
  EXPECT_TRUE(stranger.IsAlive());

  const Entity host = Make();
  for (const Entity box : {container, payload}) box.Set(PayloadContainer{host});
  Dispose(host);
  for (const Entity gone : {container, payload, inner}) EXPECT_FALSE(gone.IsAlive());
}

TEST_F(DisposeTest, WaitsForTheViewOfAProjectile) {
  const Entity shot = Make();
  Engine::SceneObject& object = Engine::CreateObject("shot");
  auto& view = object.AddComponent<SlowProjectile>();
  const auto pool = std::make_shared<Managers::PoolContainerAdapter>(Engine::CreateObject("pool"));
  shot.Set(ScenoComponent::Of(object));
  shot.Set<IScenoComponentPool>(pool);
  shot.Set(Projectile{});
  Dispose(shot);
  EXPECT_TRUE(shot.IsAlive() && !shot.Has<Disposing>());
  view.isDone = true;
  Dispose(shot);
  EXPECT_FALSE(shot.IsAlive());
  EXPECT_EQ(pool->TryGetObject(), &object);
}

TEST_F(DisposeTest, EndsInteractionsAsTheInteractorWants) {
  std::string log;
  const auto finished = world.Subscribe<FinishedMessage>([&](const auto&) { log += "finished "; });
  const auto aborted = world.Subscribe<AbortedMessage>([&](const auto&) { log += "aborted "; });
  const Entity patient = Make(), hasty = Make();
  for (const Entity e : {patient, hasty}) e.Set(Interaction{1});
  patient.Set(Interactor{false});
  Dispose(patient);
  Dispose(hasty);
  EXPECT_EQ(log, "finished aborted ");
}

TEST_F(DisposeTest, TakesWhatFailsWhileItIsBeingBuilt) {
  system = std::make_unique<DisposeSystem>(world);
  const Entity half = Make(), whole = Make();
  half.Set<Constructing>();
  for (const Entity e : {half, whole}) world.Publish(Norvec::TurnFailedMessage{e});
  system->Run(0.02f);
  EXPECT_TRUE(!half.IsAlive() && whole.IsAlive());
}

TEST_F(DisposeTest, LeavesRaysWhereTheirSourceWas) {
  const Entity unit = Make(), ray = Make();
  unit.Set(Position::Of({3, 4}));
  ray.Set<Ray>();
  ray.Set(Projectile{});
  ray.Set(Ecs::Markable<Source, Ray>{Source{unit}});
  Dispose(unit);
  const Entity anchor = ray.Get<Ecs::Markable<Source, Ray>>().value.value;
  EXPECT_EQ(anchor.Get<Position>().value, glm::vec2(3, 4));
  EXPECT_TRUE(anchor.Has<Lifetime>());
}

TEST_F(DisposeTest, FreesWhoeverCharged) {
  const Entity unit = Make(), charge = Make(), skill = Make();
  hold<Controlled>(unit, charge);
  hold<Busy>(unit, charge);
  unit.Set(KnockbackReceiver{true});
  modify<&KnockbackReceiver::enabled>(unit, Core::ModifierType::Reset, false, skill);
  charge.Set(Charging{5});
  charge.Set(Owner{unit});
  charge.Set(Source{skill});
  Entity finished;
  const auto hearing = world.Subscribe<FinishedMessage>([&](const auto& message) { finished = message.interactor; });
  Dispose(charge);
  EXPECT_FALSE(charge.IsAlive() || unit.Has<Controlled>() || unit.IsEnabled<Busy>());
  EXPECT_TRUE(unit.Get<KnockbackReceiver>().enabled);
  EXPECT_EQ(finished, unit);

  // An explosion ends the next one, and keeps the unit busy.
  finished = {};
  const Entity next = Make();
  next.Set(Charging{5});
  next.Set(Owner{unit});
  next.Set(Source{skill});
  hold<Controlled>(unit, next);
  for (const Entity holder : {next, unit}) hold<Busy>(unit, holder);
  world.Publish(StartingExplosionMessage{unit});
  EXPECT_FALSE(unit.Has<Controlled>());
  system->Run(0.02f);
  EXPECT_FALSE(next.IsAlive() || finished);
  EXPECT_TRUE(unit.IsEnabled<Busy>());
}

TEST_F(DisposeTest, AnInstantAttackEndsWithItsLastContainer) {
  const Entity attack = Make(), skill = Make(), containers[] = {Make(), Make()}, ofSkill = Make();
  for (const Entity host : {attack, skill}) host.Set(Instant{});
  skill.Set(Skill{});
  for (const Entity container : containers) container.Set(PayloadContainer{attack});
  ofSkill.Set(PayloadContainer{skill});
  Dispose(containers[0]);
  EXPECT_TRUE(attack.IsAlive());
  Dispose(containers[1]);
  EXPECT_FALSE(attack.IsAlive());
  Dispose(ofSkill);
  EXPECT_TRUE(skill.IsAlive()) << "it fires again";
}

TEST_F(DisposeTest, SoundsEndAsTheyWantButAllWithTheWorld) {
  struct Token final : ISoundToken {
    explicit Token(std::string& log) : log(log) {}
    void Interrupt() override { log += "stop "; }
    void FadeTo(float, float seconds, std::function<void()> onComplete) override {
      log += fmt::format("fade {} ", seconds);
      onComplete();
    }
    std::string& log;
  };
  std::string log;
  const auto makeSound = [&](SoundClipInterruptMode mode) {
    const Entity sound = Make();
    sound.Set<ISoundToken>(std::make_shared<Token>(log));
    sound.Set(mode);
    return sound;
  };
  const Entity slow = makeSound(SoundClipInterruptMode::FadeOut);
  slow.Set(Ecs::Markable<float, ISoundToken>{2});
  for (const Entity sound : {makeSound(SoundClipInterruptMode::None), makeSound(SoundClipInterruptMode::Interrupt),
                             makeSound(SoundClipInterruptMode::FadeOut), slow}) {
    Dispose(sound);
    log += "| ";
  }
  makeSound(SoundClipInterruptMode::None).Disable();
  releaseExternals(world);
  EXPECT_EQ(log, "| stop | fade 0.1 stop | fade 2 stop | stop ");
}

TEST_F(DisposeTest, ComponentSystemsEndASpan) {
  const Entity e = Make();
  e.Set<WallHit>();
  e.Set<Busy>();
  Norvec::Make<RemoveComponentSystem<WallHit>>(world)->Run(1);
  Norvec::Make<DisableComponentSystem<Busy>>(world)->Run(1);
  EXPECT_FALSE(e.Has<WallHit>());
  EXPECT_TRUE(e.Has<Busy>() && !e.IsEnabled<Busy>());

  const auto releases = Norvec::Make<RemoveComponentSystem<Payload, Filters<WhenRemoved<Payload>>>>(world);
  const Entity packed = Make(), released = Make();
  for (const Entity payload : {packed, released}) payload.Set(Payload{e});
  released.Disable<Payload>();
  releases->Run(1);
  EXPECT_TRUE(packed.Has<Payload>() && !released.Has<Payload>());
}

}  // namespace
}  // namespace Systems
