/*
 * Runs the hosts that show units, the player, projectiles, effects and drops, and checks both what
 * is seen and what the world is told. Show ties a scene object to an entity, Setup gives the view
 * its clips, and Step runs the animation systems and then disposal. Clip events come back as
 * messages, whose first letters gather in told. Clips makes clips of known length for exact
 * timing, while the player's tests use the shipped template and creature. Step leaves the loop's
 * clock alone, so tests that depend on the clock call loop.Step too.
 */
#include <gtest/gtest.h>

#include "assets/ContainerManager.h"
#include "assets/Passives.h"
#include "combat/TimerSystems.h"
#include "core/RND.h"
#include "data/Drops.h"
#include "data/Interactions.h"
#include "data/Persistence.h"
#include "data/Projectiles.h"
#include "data/Skills.h"
#include "engine/loop/Clock.h"
#include "engine/loop/Loop.h"
#include "engine/scene/Layers.h"
#include "passives/NativeAuraDamageSystem.h"
#include "session/DisposeSystem.h"
#include "statuses/ShownHandlers.h"
#include "views/AnimationSystem.h"
#include "views/SpriteAnimation.h"
#include "views/hosts/DropAnimatorHost.h"
#include "views/hosts/EcsEntity.h"
#include "views/hosts/EffectAnimatorHost.h"
#include "views/hosts/PlayerAnimatorHost.h"
#include "views/hosts/ProjectileAnimatorHost.h"
#include "worlds/SceneObjectPool.h"
#include "worlds/WorldManager.h"

namespace ScenoComponents {
namespace {

using namespace Data::Messages;
using DataAccess::AssetContainers::AnimationContainer;
using DataAccess::AssetContainers::ContainerManager;
using Engine::SceneObject;

// Clips of a tenth of a second for every name it is given. A sequence ends each of its parts with an event.
struct Clips final : IAnimationContainer {
  explicit Clips(std::vector<std::string> clipNames) : names(std::move(clipNames)) {}

  const SimpleAnimation* TryGetValue(const std::string& key) const override {
    return std::find(names.begin(), names.end(), key) == names.end() ? nullptr : &Make(key, 1);
  }
  std::vector<std::string> GetKeys() const override { return names; }
  int GetVariationsCount(const std::string& key) const override { return TryGetValue(key) ? 1 : 0; }
  std::span<const SimpleAnimation> GetVariations(const std::string& key) const override {
    const SimpleAnimation* clip = TryGetValue(key);
    return {clip, clip ? 1u : 0u};
  }
  const SimpleAnimation* TryGetSequence(const std::string& key, const std::vector<std::string>& parts) override {
    for (const std::string& part : parts)
      if (!TryGetValue(part)) return nullptr;
    return &Make(key, parts.size());
  }

  struct Made {
    // A deque, because adding to its end doesn't move the pictures that sprites already points to.
    std::deque<Engine::Sprite> pictures;
    std::vector<const Engine::Sprite*> sprites;
    std::vector<SimpleAnimation::Event> events;
    SimpleAnimation clip;
  };
  const SimpleAnimation& Make(const std::string& key, size_t parts) const {
    // A clip is made at the first request for its key and handed out again later. Map nodes don't
    // move, so the pointers and references given out stay good for the life of the container.
    Made& made = clips[key];
    if (!made.clip.IsEmpty()) return made.clip;
    made.clip.key = animationKey(key);
    made.clip.length = 0.1f * static_cast<float>(parts);
    // Looping is decided by the name alone: "glow-move" plays once, "hat-idle" loops.
    made.clip.loop = key.find("idle") != std::string::npos || key.find("run") != std::string::npos;
    for (float time = 0; time <= made.clip.length; time += Engine::Clock::fixedStep)
      made.sprites.push_back(&made.pictures.emplace_back());
    // For "attack+recovery" with two parts the clip is 0.2 s long, with "attack+recovery-0" at 0.1
    // and "attack+recovery-1" at 0.2. Looping clips get no events.
    for (size_t i = 0; i < parts && !made.clip.loop; ++i)
      made.events.push_back({fmt::format("{}-{}", key, i), 0.1f * static_cast<float>(i + 1)});
    // The clip refers to these vectors, so they must be filled before this, as growing could move
    // what they hold.
    made.clip.sprites = made.sprites;
    made.clip.events = made.events;
    return made.clip;
  }

  std::vector<std::string> names;
  mutable std::map<std::string, Made> clips;
};

// Makes the root world with default settings; the attack test switches EnableCorpses in it.
struct Root final : Managers::WorldManager {
  Root() : WorldManager(Global::Worlds::ROOT) {
    Create();
    GetWorld()->Set(Settings{});
  }
  void ConstructSingletons() override {}
};

struct ViewTest : testing::Test {
  ViewTest() {
    world.Set<Norvec::RecordManager>(std::make_shared<Norvec::RecordManager>());
    world.Set(RND{});
    for (auto subscribe :
         {&ViewTest::Note<StartedMessage>, &ViewTest::Note<TriggeredMessage>, &ViewTest::Note<FinishedMessage>})
      (this->*subscribe)();
    // Step runs the systems in this order. Disposal comes last, after the clips of the same step
    // have moved on and told their events.
    systems.push_back(Norvec::Make<Systems::Animation::AnimationSetSystem>(world));
    systems.push_back(Norvec::Make<Systems::Animation::SimpleAnimationSystem>(world, false));
    systems.push_back(Norvec::Make<Systems::Animation::NoRenderAnimationSystem>(world));
    systems.push_back(std::make_unique<Systems::Animation::AnimationSystem>(world));
    systems.push_back(std::make_unique<Systems::DisposeSystem>(world));
  }

  template <class M>
  void Note() {
    subscriptions.push_back(world.Subscribe<M>([this](const M&) {
      // What follows the last colon of the type name is the bare name, so StartedMessage adds "S".
      // For a name without a colon, rfind gives npos, and npos + 1 is 0, the start of the name.
      const std::string name(Engine::typeName<M>);
      told += name.substr(name.rfind(':') + 1, 1);
    }));
  }

  // A view of that class on an entity, with child sprites for its layers.
  template <class View>
  View& Show(Entity entity, std::vector<std::string> layers = {}) {
    SceneObject& object = Engine::CreateObject("view");
    // The object stays off while it is put together, so that the view is switched on only when its
    // entity, renderers and layers are there.
    object.SetActive(false);
    object.AddComponent<EcsEntity>().SetEntity(entity);
    object.AddComponent<SpriteRenderer>();
    object.AddComponent<Engine::CapsuleCollider>();
    for (const std::string& layer : layers) Engine::CreateObject(layer, &object).AddComponent<SpriteRenderer>();
    auto& view = object.AddComponent<View>();
    object.SetActive(true);
    entity.Set(ScenoComponent::Of(object));
    return view;
  }

  void Step(float seconds) {
    // Time goes by in whole fixed steps. A remainder above 0.0001 costs one more step, while a
    // smaller one is taken for rounding.
    for (float left = seconds; left > 1e-4f; left -= Engine::Clock::fixedStep)
      for (auto& system : systems) system->Run(Engine::Clock::fixedStep);
  }

  // Members are destroyed from the last to the first: subscriptions and systems go before the
  // world they were made with, and the loop outlives them all.
  Engine::Loop loop{Engine::Loop::Pace::Driven};
  Root root;
  Norvec::World world;
  std::vector<std::unique_ptr<Norvec::ISystem>> systems;
  std::vector<Norvec::Subscription> subscriptions;
  std::string told;  // first letters of Started, Triggered, Finished
};

TEST_F(ViewTest, AnAttackLandsAndEndsThroughItsClip) {
  Clips clips({"idle", "run", "attack", "recovery", "death"});
  for (const bool isSeen : {true, false}) {
    // The two passes pair opposite cases: a seen unit that leaves no corpse, and an unseen one
    // that does. The messages must come at the same times in both.
    const bool staysAsCorpse = !isSeen;
    root.GetWorld()->Get<Settings>().EnableCorpses = staysAsCorpse;
    const Entity unit = world.CreateEntity();
    unit.Set(Position{});
    unit.Set(Velocity{});
    if (!isSeen) unit.Set<OutOfView>();
    auto& view = Show<UnitAnimatorHost>(unit);
    view.Setup(clips, {});
    view.SetRenderersEnabled(isSeen);
    // A Ref turns false once its component is destroyed, which tells below whether the body was
    // left behind.
    const Ref<SpriteRenderer> body = &view.GetComponent<SpriteRenderer>();
    told.clear();
    unit.Set<Busy>();
    world.Publish(AttackStartedMessage{unit, {}, {-1, 0}, UnitAnimation::Attack});
    EXPECT_TRUE(view.IsFlipped());
    // Attack and recovery play as one clip of 0.2 s. At 0.08 it has only started, at 0.14 it has
    // passed the blow at 0.1, and at 0.24 it is over.
    Step(0.08f);
    EXPECT_EQ(told, "S");
    EXPECT_TRUE(unit.IsEnabled<Casting>());
    Step(0.06f);
    EXPECT_EQ(told, "ST");
    Step(0.1f);
    EXPECT_EQ(told, "STF");
    EXPECT_FALSE(unit.IsEnabled<Busy>() || unit.IsEnabled<Casting>());
    EXPECT_EQ(unit.Get<SimpleAnimation>(), *clips.TryGetValue("idle"));

    world.Publish(DiedMessage{unit});
    // The death clip takes 0.1 s. It adds a start and a finish but no trigger, so "STF" becomes
    // "STFSF".
    Step(0.14f);
    EXPECT_FALSE(unit.IsAlive());
    EXPECT_EQ(told, "STFSF");
    ASSERT_EQ(bool(body), staysAsCorpse);
    if (staysAsCorpse) {
      EXPECT_NEAR(body->GetTransform().GetLocalEulerAngles().x, 90, 0.1);
      // The unit was out of view with its renderers off, yet its corpse must be visible and stay
      // on the last picture of the death.
      EXPECT_TRUE(body->IsEnabled());
      EXPECT_EQ(body->sprite, clips.TryGetValue("death")->sprites.back());
    }
  }
}

TEST_F(ViewTest, AUnitWithoutAnAttackClipStillFights) {
  Clips clips({"idle", "run"});
  const Entity unit = world.CreateEntity();
  Show<UnitAnimatorHost>(unit).Setup(clips, {});
  unit.Set<Busy>();
  world.Publish(AttackStartedMessage{unit, {}, {1, 0}, UnitAnimation::Cast});
  // No step is run: with no clip to wait for, all three messages come while the attack message is
  // being published. Otherwise the unit would stay busy for good.
  EXPECT_EQ(told, "STF");
  EXPECT_FALSE(unit.IsEnabled<Busy>());
}

struct Hatted final : UnitAnimatorHost {
  // Goes back to AnimatorHost's search for layers, by which the child sprite "hat" is found.
  std::vector<SpriteRenderer*> FindLayers() override { return AnimatorHost::FindLayers(); }
  EDITOR(Hatted, UnitAnimatorHost)
};

TEST_F(ViewTest, ALayerThatLacksAClipIsThereAgainAfterAnySave) {
  Clips clips({"idle", "run", "hat-idle"});
  const Entity unit = world.CreateEntity();
  // The unit moves and has a "run" clip, but there is no "hat-run", so the hat is the layer that
  // lacks a clip.
  unit.Set(Velocity{glm::vec2(3, 0)});
  Show<Hatted>(unit, {"hat"}).Setup(clips, {});
  Step(0.04f);
  // The second save starts from what the first restore made, so a layer lost on the way would show
  // here.
  for (int save = 0; save < 2; ++save) {
    const auto playing = world.GetEntities().With<SimpleAnimation>().AsSet();
    for (const Entity one : playing->GetEntities()) one.Get<SimpleAnimation>().sprites = {};  // of a clip only its name
    auto& view = Show<Hatted>(unit, {"hat"});
    view.Setup(clips, {});
    // Setup must come first, since it brings the clips in which the saved names are looked up
    // again.
    view.Restore(false);
    Step(0.04f);
    const Entity hat = unit.Get<SimpleAnimationLayers>().layers.at(0).entity;
    ASSERT_TRUE(hat.IsAlive());
    EXPECT_EQ(hat.Get<SimpleAnimation>(), *clips.TryGetValue("hat-idle"));
  }
}

TEST_F(ViewTest, UnitsStandWalkAndTurn) {
  Clips clips({"idle", "run", "pushed"});
  const Entity unit = world.CreateEntity();
  unit.Set(Velocity{});
  auto& view = Show<UnitAnimatorHost>(unit);
  view.Setup(clips, {});
  const auto expect = [&](const char* clip, bool isFlipped) {
    // A step is needed before looking, because the systems choose the clip from the velocity.
    Step(0.02f);
    EXPECT_EQ(unit.Get<SimpleAnimation>().key, animationKey(clip));
    EXPECT_EQ(view.IsFlipped(), isFlipped);
  };
  expect("idle", false);
  unit.Set(Velocity{glm::vec2(-3, 1)});
  expect("run", true);
  unit.Set(Velocity{glm::vec2(3, 1)});
  expect("run", true);  // it turns at most five times a second
  unit.Set<Pushed>();
  expect("pushed", true);
  unit.Remove<Pushed>();

  // Pushed about in a crowd, it looks at whom it goes for.
  loop.Step(0.25);
  const Entity player = world.CreateEntity();
  player.Set(Position{{50, 0}});
  unit.Set(Position{});
  unit.Set(RVOAgent{.speed = 20});
  unit.Set(MovementTarget::Unit(player));
  // It drifts to the left while its target stands to the right at x = 50, so it must face right.
  // At about 4.2 against an agent speed of 20 it also counts as standing.
  unit.Set(Velocity{glm::vec2(-3, 3)});
  expect("idle", false);

  // Between two paces it goes on with what it does.
  for (const auto& [speed, clip] : {std::pair(10, "idle"), {15, "run"}, {10, "run"}, {5, "idle"}}) {
    // Measured against the agent's speed of 20, 10 is too slow to start running but enough to go
    // on with it; 15 starts the run and 5 ends it. The order of the speeds therefore matters.
    unit.Set(Velocity{glm::vec2(speed, 0)});
    expect(clip, false);
  }
}

struct PlayerViewTest : ViewTest {
  PlayerViewTest() {
    player.Set(PlayerComponent{});
    player.Set(Velocity{glm::vec2(0, 5)});
    player.Set(LineOfSight{glm::vec2(1, 0)});
    Show();
    Step(0.04f);
  }
  // Makes the player's view, or a new one as in a restored run.
  void Show() {
    // This Show hides the template of the base class, so a test here that wants another kind of
    // view must call ViewTest::Show.
    view = &Engine::Instantiate(ContainerManager::Templates().Get("Player"));
    // The entity comes before Setup, which dresses the view for whoever it belongs to.
    view->GetComponent<IEcsEntity>().SetEntity(player);
    player.Set(ScenoComponent::Of(*view));
    view->GetComponent<IUnit>().Setup(clips, {});
  }
  bool IsSeen(const char* path) const {
    const SceneObject* object = view->TryFind(path);
    const auto* sprite = object->TryGetComponent<SpriteRenderer>();
    // An object without a sprite of its own, such as a group, counts as seen when it and its
    // parents are active.
    return object->IsActiveInHierarchy() && (!sprite || sprite->IsEnabled());
  }
  bool IsShowing(const char* path, const char* clip) const {
    // It is enough that the sprite is one of the clip's, so the exact frame doesn't matter. The
    // clip must exist, as the result of the lookup is used unchecked.
    const auto& sprites = clips.TryGetValue(clip)->sprites;
    return std::ranges::count(sprites, view->Find(path).GetComponent<SpriteRenderer>().sprite) > 0;
  }

  // These are the clips of the shipped content, so the clip names in these tests must match it.
  AnimationContainer& clips = ContainerManager::Creatures().GetContainer("Quib");
  const Entity player = world.CreateEntity();
  Ref<SceneObject> view;
};

TEST_F(PlayerViewTest, LayersFollowDirectionAndSkills) {
  EXPECT_TRUE(IsShowing("body/blob", "blob-run-T"));
  EXPECT_TRUE(IsShowing("faces/face", "face-run"));
  EXPECT_TRUE(IsSeen("faces/face") && !IsSeen("faces/sadface"));
  EXPECT_FALSE(IsSeen("tags/aoe") || IsSeen("aura"));

  const Entity skill = world.CreateEntity();
  skill.Set(Owner{player});
  skill.Set(SkillType::Fire | SkillType::Aoe);
  skill.Set<ParticlesAura>();
  // Skill goes on last, when owner, tags and aura are there to be read. No step follows, so the
  // view must answer to the change at once, as it must when Skill is removed.
  skill.Set(Skill{});
  EXPECT_TRUE(IsSeen("tags/aoe") && IsSeen("aura"));
  world.Publish(EnterUnitMessage{player});
  EXPECT_TRUE(!IsSeen("faces/face") && IsSeen("faces/sadface"));
  skill.Remove<Skill>();
  EXPECT_FALSE(IsSeen("tags/aoe") || IsSeen("aura"));

  // A cursor troubles nobody who aims by himself, as in a run that is restored so.
  world.Set(AutoAim{true});
  Show();
  world.Publish(EnterUnitMessage{player});
  EXPECT_FALSE(IsSeen("faces/sadface"));
}

// The creature's own clips, and those of a blow.
struct Fighter final : IAnimationContainer {
  explicit Fighter(IAnimationContainer& clips) : own(clips) {}
  const SimpleAnimation* TryGetValue(const std::string& key) const override { return own.TryGetValue(key); }
  std::vector<std::string> GetKeys() const override { return own.GetKeys(); }
  int GetVariationsCount(const std::string& key) const override { return own.GetVariationsCount(key); }
  std::span<const SimpleAnimation> GetVariations(const std::string& key) const override {
    return own.GetVariations(key);
  }
  const SimpleAnimation* TryGetSequence(const std::string& key, const std::vector<std::string>& parts) override {
    // Only the joined blow comes from the made clips, which fixes its length at 0.2 s whatever the
    // creature's own clip takes.
    return key == "attack+recovery" ? blow.TryGetSequence(key, parts) : own.TryGetSequence(key, parts);
  }

  IAnimationContainer& own;
  Clips blow{{"attack", "recovery"}};
};

TEST_F(PlayerViewTest, ItsLooksChangeOnceABlowIsOver) {
  Fighter fighter(clips);
  view->GetComponent<IUnit>().Setup(fighter, {});
  world.Publish(AttackStartedMessage{player, {}, {1, 0}, UnitAnimation::Attack});
  Step(0.04f);
  const Entity skill = world.CreateEntity();
  skill.Set(Owner{player});
  skill.Set(SkillType::Aoe);
  skill.Set(Skill{});
  // The skill arrives 0.04 s into the blow, so its tag must wait. The next 0.2 s lead past the
  // end, and then the new look and the running clip appear together.
  EXPECT_TRUE(player.IsEnabled<Busy>() && !IsSeen("tags/aoe"));
  Step(0.2f);
  EXPECT_EQ(told, "STF");
  EXPECT_FALSE(player.IsEnabled<Busy>());
  EXPECT_TRUE(IsSeen("tags/aoe") && IsSeen("faces/face") && IsShowing("body/blob", "blob-run-T"));
}

TEST_F(PlayerViewTest, TagsJerkWithShotsButNotWithEach) {
  const Entity skill = world.CreateEntity();
  skill.Set(Owner{player});
  skill.Set(SkillType::Shot);
  skill.Set(Skill{});
  int jerks = 0;
  bool isJerking = false;
  for (int frame = 0; frame < 24; ++frame) {
    // Five shots are fired, at frames 0, 3, 6, 9 and 12; the frames after them give the last jerk
    // time to end.
    if (frame % 3 == 0 && frame <= 12) {  // every 0.05 seconds
      const Entity shot = world.CreateEntity();
      shot.Set(Projectile{});
      shot.Set(Source{player});
      shot.Set(Velocity{glm::vec2(-9, 0)});
      shot.Set(ProjectileLauncher{});
      // The launcher is put on and switched off last, when the shot already has its source and
      // velocity.
      shot.Disable<ProjectileLauncher>();
    }
    loop.Step();
    Step(0.02f);
    const bool wasJerking = std::exchange(isJerking, IsShowing("top/gun", "gun-shoot-run-L"));
    // Only the change from still to jerking counts, so one jerk seen over several frames adds one.
    // Five shots within 0.2 s must give two.
    jerks += isJerking && !wasJerking;
  }
  EXPECT_EQ(jerks, 2);
  EXPECT_TRUE(!isJerking && IsShowing("top/gun", "gun-run"));
}

TEST_F(PlayerViewTest, AnExplosionBurstsAndGathersTheCreature) {
  const auto& start = *clips.TryGetValue("quib-explosion-start");
  // The moments are taken from the clips themselves: the second event of the start is the damage,
  // and the collecting in and out follow the start.
  const float damage = start.events[1].time;
  const float gathered = start.length + clips.TryGetValue("quib-explosion-collect-in")->length;
  const float whole = gathered + clips.TryGetValue("quib-explosion-collect-out")->length;
  Clips flames({"run"});
  const Entity worn = world.CreateEntity();
  // This marks a status effect that the player wears. Its fire must vanish and come back together
  // with the glow.
  worn.Set<Fight::Statuses::EndsWithUnit>();
  worn.Set(Owner{player});
  auto& fire = ViewTest::Show<EffectAnimatorHost>(worn);
  fire.Setup(flames, "run");
  fire.Begin();
  const auto isDressed = [&] { return IsSeen("glow") && fire.GetComponent<SpriteRenderer>().IsEnabled(); };

  player.Set<Busy>();
  world.Publish(StartingExplosionMessage{player});
  EXPECT_EQ(told, "S");
  EXPECT_TRUE(isDressed());
  EXPECT_FALSE(IsSeen("faces/face") || IsSeen("explosion"));
  // It goes 0.04 s past the damage. The burst is visible by now, but its field waits until the
  // start clip is over.
  Step(damage + 0.04f);
  EXPECT_EQ(told, "ST");
  EXPECT_TRUE(IsSeen("explosion") && !IsSeen("explosion/field"));
  EXPECT_FALSE(isDressed());
  Step(start.length - damage);
  EXPECT_TRUE(IsSeen("explosion/field"));

  // A run that is saved now goes on from here.
  Destroy(*view);
  Show();
  // The new view must pick up the clip that the entity is in. It must not tell the start or the
  // damage again, so told stays "ST" below.
  view->GetComponent<IAnimatorView>().Restore(false);
  Step(0.02f);
  EXPECT_TRUE(IsSeen("explosion/field") && IsShowing("body/blob", "quib-explosion-collect-in"));
  EXPECT_FALSE(isDressed());
  // With the 0.04 and 0.02 s already run on top, this stops 0.04 s before the whole is over; the
  // 0.08 after it lead 0.04 s past the end.
  Step(whole - start.length - 0.1f);
  EXPECT_EQ(told, "ST");
  Step(0.08f);
  EXPECT_EQ(told, "STF");
  EXPECT_TRUE(IsSeen("faces/face") && !IsSeen("explosion") && !player.IsEnabled<Busy>());
  EXPECT_TRUE(isDressed());
  EXPECT_TRUE(IsShowing("body/blob", "blob-run-T"));
}

TEST_F(PlayerViewTest, ItsAuraHurtsEnemiesNowAndThen) {
  const auto auras = Norvec::Make<Systems::NativeAuraDamageSystem>(world);
  const auto resets = Norvec::Make<Systems::ProjectileCollisionResetSystem>(world);
  const auto place = [&](uint32_t team) {
    const Entity unit = world.CreateEntity();
    unit.Set(TargetType{team});
    SceneObject& object = Engine::CreateObject("unit");
    // Layer, collider and the EcsEntity on the object let the aura find the unit in the scene and
    // get from there to its entity.
    object.layer = Engine::Layers::number(Global::Layers::UNITS);
    object.AddComponent<EcsEntity>().SetEntity(unit);
    auto& collider = object.AddComponent<Engine::CapsuleCollider>();
    collider.SetRadius(20);
    unit.Set(Position{});
    unit.Set(SceneRef<Engine::Collider>{&collider});
    return unit;
  };
  const Entity enemy = place(TargetType::ENEMY);
  // It stands on the same spot as the enemy, but the skill aims at enemies, so it must not add a
  // second hit.
  place(TargetType::PLAYER);
  const Entity skill = world.CreateEntity(), handler = world.CreateEntity();
  skill.Set(Owner{player});
  skill.Set(TargetType{TargetType::ENEMY});
  skill.Set<ParticlesAura>();
  skill.Set(Skill{});
  // The handler belongs to the skill and carries the damage that the aura deals: 5, magical.
  handler.Set(ChildSkill{skill});
  handler.Set(HandlerType::Damage);
  handler.Set(Attack{5});
  handler.Set(DamageType::Magical);
  handler.Set<DataHandler>();

  const auto hits = world.GetEntities().With<Damage, Target, Payload>().AsSet();
  const auto play = [&] {
    for (int frame = 0; frame < 60; ++frame) {
      loop.Step();
      auras->Run(Engine::Clock::fixedStep);
    }
  };
  play();
  // The aura ran 60 times over the enemy but hurt it once, as a pause is kept for whom it has hit.
  ASSERT_EQ(hits->Count(), 1);
  EXPECT_EQ(hits->GetEntities()[0].Get<Target>().value, enemy);
  EXPECT_EQ(hits->GetEntities()[0].Get<Damage>().amount, 5);
  const auto pauses = world.GetEntities().With<ProjectileCollisionReset>().AsSet();
  // Disposing of the pause and running the reset system ends it early, so the next 60 frames bring
  // exactly one more hit.
  pauses->GetEntities()[0].Set<Disposing>();
  resets->Run(Engine::Clock::fixedStep);
  play();
  EXPECT_EQ(hits->Count(), 2);
}

TEST_F(ViewTest, AProjectilesEndOutlivesIt) {
  Clips clips({"move", "end", "glow-move", "glow-end"});
  const Entity shot = world.CreateEntity();
  shot.Set(Projectile{});
  const auto pool = std::make_shared<Managers::PoolContainerAdapter>(Engine::CreateObject("pool"));
  auto& view = Show<ProjectileAnimatorHost>(shot, {"glow"});
  const auto& glow = view.GetObject().Find("glow").GetComponent<SpriteRenderer>();
  shot.Set<IScenoComponentPool>(pool);
  view.Setup(clips, {});
  view.Begin();
  view.Rotate(glm::vec2(0, 1));
  // A direction along y turns the picture by 90 degrees about z.
  EXPECT_NEAR(view.GetComponent<SpriteRenderer>().GetTransform().GetLocalEulerAngles().z, 90, 1e-3);

  shot.Set<Disposing>();
  Step(0.06f);
  EXPECT_FALSE(shot.IsAlive());
  // The shot is dead after 0.06 s, but the end clip takes 0.1, so its object mustn't be in the
  // pool yet, where another shot could take it.
  EXPECT_EQ(pool->TryGetObject(), nullptr) << "still to be seen";
  EXPECT_EQ(world.GetEntities().With<ScenoComponent>().Without<DontSerialize>().AsSet()->Count(), 0)
      << "a restored run doesn't know how to show it";
  // The layer plays its own end clip, in time with the body's.
  EXPECT_EQ(glow.sprite, clips.TryGetValue("glow-end")->sprites[2]);
  Step(0.1f);
  // At 0.16 s the end is over and the very same object is back for reuse.
  EXPECT_EQ(pool->TryGetObject(), &view.GetObject());
}

TEST_F(ViewTest, ShotsAtPlayersAndFiresUnderThemLookDangerous) {
  for (const auto& [targets, hasClip, shown] :
       {std::tuple(TargetType::PLAYER, true, "hostile-move"), std::tuple(TargetType::ENEMY, true, "move"),
        std::tuple(TargetType::PLAYER, false, "move")}) {
    // The third case has no hostile clip, so a shot at players must fall back to the plain "move".
    Clips clips(hasClip ? std::vector<std::string>{"move", "hostile-move"} : std::vector<std::string>{"move"});
    const Entity shot = world.CreateEntity();
    shot.Set(TargetType{targets});
    auto& view = Show<ProjectileAnimatorHost>(shot);
    view.Setup(clips, {});
    view.Begin();
    EXPECT_EQ(shot.Get<SimpleAnimation>().key, animationKey(shown));

    const Entity status = world.CreateEntity(), fire = world.CreateEntity();
    status.Set(TargetType{targets});
    // The fire has no target of its own; whom it threatens is found through the status that is its
    // source.
    fire.Set(Source{status});
    auto& flames = Show<EffectAnimatorHost>(fire);
    flames.Setup(clips, "move");
    flames.Begin();
    EXPECT_EQ(fire.Get<SimpleAnimation>().key, animationKey(shown));
  }
}

TEST_F(ViewTest, APooledMelonForgetsItsFall) {
  Clips clips({"move", "end"});
  const Entity first = world.CreateEntity(), second = world.CreateEntity();
  auto& view = Show<WatermelonAnimatorHost>(first);
  view.Setup(clips, {});
  view.Process("bounce", {}, const_cast<SimpleAnimation&>(*clips.TryGetValue("end")));
  // This is the order of reuse: reset, then the new entity, then the setup for it.
  view.Reset();
  second.Set(Velocity{});
  view.GetComponent<IEcsEntity>().SetEntity(second);
  view.Setup(clips, {});
  // Half a second goes by, in which nothing left over from the first fall may take the velocity of
  // the entity now shown.
  for (int i = 0; i < 30; ++i) loop.Step();
  EXPECT_TRUE(second.Has<Velocity>());
}

TEST_F(ViewTest, APooledEffectStandsAsIfItWereNew) {
  Clips clips({"run"});
  const Entity lying = world.CreateEntity(), standing = world.CreateEntity();
  lying.Set(EffectCreator{.isOnGround = true});
  lying.Set(Offset{{7, 5}});
  auto& view = Show<EffectAnimatorHost>(lying);
  const Engine::Transform& place = view.GetTransform();
  // Kept from before the first setup, as the lying effect is about to be turned.
  const glm::quat before = place.GetLocalRotation();
  view.Setup(clips, "run");
  EXPECT_NEAR(place.GetLocalEulerAngles().x, 90, 0.1);
  const auto& picture = *view.GetObject().GetComponentInChildren<Engine::SpriteRenderer>();
  EXPECT_LT(picture.order, 0);  // below whoever stands on it

  view.Reset();
  view.GetComponent<IEcsEntity>().SetEntity(standing);
  view.Setup(clips, "run");
  EXPECT_EQ(picture.order, 0);
  // The offset of 7 and 5 must be gone as well, not just the turn and the drawing order.
  EXPECT_EQ(place.GetLocalPosition(), glm::vec3(0, 35, -35));
  EXPECT_EQ(place.GetLocalRotation(), before);
  EXPECT_EQ(place.GetLocalScale(), glm::vec3(1));
}

TEST_F(ViewTest, AnEffectThatPlaysOnceEndsWhateverClipsItHas) {
  // A deque keeps earlier containers in place as new ones are added, so views made in earlier
  // rounds can go on using them.
  std::deque<Clips> kept;  // what still shows a status plays on
  for (const std::vector<std::string>& names :
       {std::vector<std::string>{"burst"}, {"in", "burst"}, {"burst", "out"}, {"in", "burst", "out"}}) {
    Clips& clips = kept.emplace_back(names);
    const Entity effect = world.CreateEntity(), shownStatus = world.CreateEntity();
    shownStatus.Set<Fight::Statuses::StatusEffect>();
    for (const Entity one : {effect, shownStatus}) {
      auto& view = Show<EffectAnimatorHost>(one);
      view.Setup(clips, "burst");
      view.Begin();
    }
    // The longest case has three clips of 0.1 s, so 0.6 s is enough for the plain effect to end in
    // each round.
    Step(0.6f);
    EXPECT_FALSE(effect.IsAlive()) << names.size();
    EXPECT_EQ(shownStatus.IsAlive(), names.size() > 1) << "until the status is over";
  }
}

TEST_F(ViewTest, ABetterSkillShowsLargerThings) {
  const auto widthOf = [](const Engine::SceneObject& object) {
    return static_cast<float>(object.GetComponentInChildren<Engine::SpriteRenderer>()->sprite->size.x);
  };
  AnimationContainer blasts(Engine::Assets::load<Engine::SpriteSheet>("Effects/bang")),
      shots(Engine::Assets::load<Engine::SpriteSheet>("Projectiles/bowling-ball"));
  float blast = 0, shot = 0;
  for (const int level : {1, 2, 3}) {
    const Entity skill = world.CreateEntity(), burst = world.CreateEntity(), ball = world.CreateEntity();
    skill.Set(Skill{.level = level});
    // The radii are 50, 56 and 62. The blast is measured by its radius, the ball by the level of
    // the skill that created it.
    burst.Set(Radius{44.f + 6 * static_cast<float>(level)});
    ball.Set(CreatedBy{skill});
    auto& bang = Show<EffectAnimatorHost>(burst);
    bang.Setup(blasts, "run");
    bang.Begin();
    auto& rolling = Show<ProjectileAnimatorHost>(ball);
    rolling.Setup(shots, {});
    rolling.Begin();
    // The exchange gives back the width of the level before and stores the new one, so each level
    // must be wider than the last; the first is compared with 0.
    EXPECT_GT(widthOf(bang.GetObject()), std::exchange(blast, widthOf(bang.GetObject())));
    EXPECT_GT(widthOf(rolling.GetObject()), std::exchange(shot, widthOf(rolling.GetObject())));
  }
}

TEST_F(ViewTest, AnEffectFinishesAndReleasesWhatWaitsForIt) {
  for (const auto& [hasOutClip, isWithdrawn] :
       {std::pair(true, false), std::pair(false, false), std::pair(true, true)}) {
    Clips clips(hasOutClip ? std::vector<std::string>{"run", "out"} : std::vector<std::string>{"run"});
    const Entity effect = world.CreateEntity();
    auto& view = Show<EffectAnimatorHost>(effect);
    view.Setup(clips, "run");
    view.Begin();
    // "run" loops, so the effect outlives the clip's 0.1 s until it is told to go.
    Step(0.3f);
    EXPECT_TRUE(effect.IsAlive());
    if (isWithdrawn) effect.Disable<IRenderable>();
    effect.Set<Disposing>();
    Step(0.04f);
    // At 0.04 s only an effect that has an "out" clip and is still to be rendered lives on to play
    // it; at 0.14 that one is gone too.
    EXPECT_EQ(effect.IsAlive(), hasOutClip && !isWithdrawn);
    Step(0.1f);
    EXPECT_FALSE(effect.IsAlive());
  }
}

TEST_F(ViewTest, ACollectedPickupIsSeenToGo) {
  Clips clips({"idle", "out"});
  const Entity pickup = world.CreateEntity();
  auto& view = Show<DropAnimatorHost>(pickup);
  view.Setup(clips);
  view.Begin();
  const Ref<SceneObject> object = &view.GetObject();
  pickup.Set<Disposing>();
  pickup.Get<IDrop>().End();
  Step(0.04f);
  // The entity goes at once, so the pickup is no longer in the world, while its object stays for
  // the 0.1 s of "out" and is then destroyed.
  EXPECT_FALSE(pickup.IsAlive());
  EXPECT_TRUE(object);
  Step(0.1f);
  EXPECT_FALSE(object);
}

}  // namespace
}  // namespace ScenoComponents
