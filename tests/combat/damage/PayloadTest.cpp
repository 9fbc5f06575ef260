#include "Fight.h"

namespace Systems {
namespace {

using glm::vec2;
using namespace Data::Messages;

struct PayloadTest : Fight {};

TEST_F(PayloadTest, ContainersWaitThenReleaseWhatMayAct) {
  const Entity enemy = AddFighter({}), rock = AddFighter({50, 0});
  rock.Set(KnockbackReceiver{false});
  const Entity container = AddContainer(enemy);
  container.Set(WaitingInteraction{});
  container.Set(Target{rock});
  const Entity plain = AddPayload(container), knock = AddPayload(container), brief = AddPayload(container);
  knock.Set(Knockback{100, -100, 100});
  Mark<Payload, Disposing>(brief);
  Step(2);
  EXPECT_FALSE(container.Has<Disposing>());

  container.Disable<WaitingInteraction>();
  Step();
  EXPECT_TRUE(container.Has<Disposing>());
  EXPECT_TRUE(!plain.IsEnabled<Payload>() && !plain.Has<Disposing>());
  EXPECT_EQ(plain.Get<Target>().value, rock);
  EXPECT_TRUE(knock.IsEnabled<Payload>() && knock.Has<Disposing>()) << "its target stands firm";
  EXPECT_TRUE(!brief.IsEnabled<Payload>() && brief.Has<Disposing>());
}

TEST_F(PayloadTest, NothingComesOfAnAttackWhoseTargetHasGone) {
  const Entity enemy = AddFighter({});
  const Entity container = AddContainer();
  container.Set(Target{enemy});
  const Entity payload = AddPayload(container);
  enemy.Dispose();
  Step();
  EXPECT_TRUE(payload.IsEnabled<Payload>() && payload.Has<Disposing>() && container.Has<Disposing>());
}

TEST_F(PayloadTest, ABlowMissesWhoHasWalkedAway) {
  const Entity unit = AddFighter({});
  const struct {
    const char* what;
    float gap;  // between their bodies of 8
    bool isSkill, lands;
  } cases[] = {{"within reach", 9, false, true},
               {"a step further", 16.9f, false, true},
               {"gone", 17.1f, false, false},
               {"a skill, which has its own way there", 90, true, true}};
  for (const auto& [what, gap, isSkill, lands] : cases) {
    const Entity target = AddFighter({0, 16 + gap}, TargetType::PLAYER), blow = world.CreateEntity();
    blow.Set<ActiveSkill>();
    blow.Set(Radius{9});
    if (isSkill) blow.Set(Skill{});
    const Entity container = AddContainer(blow);
    container.Set(Source{unit});
    container.Set(Target{target});
    const Entity payload = AddPayload(container);
    Step();
    EXPECT_NE(payload.Has<Disposing>(), lands) << what;
  }
}

TEST_F(PayloadTest, NoMoreShotsThanTheirLimitAreInPlay) {
  const Entity skill = world.CreateEntity();
  skill.Set(Ranged{});
  const auto addShots = [&](int count) {
    const Entity container = AddContainer(skill);
    std::vector<Entity> shots;
    for (int i = 0; i < count; ++i) {
      const Entity shot = shots.emplace_back(AddPayload(container));
      shot.Set(Projectile{});
      shot.Set(CreatedBy{skill});
      shot.Set(Limit<int32_t>{3});
    }
    return shots;
  };
  const auto flying = world.GetEntities().With<Projectile>().Without<Payload, Disposing>().AsSet();
  addShots(1);
  Step();
  const auto next = addShots(2), more = addShots(2);
  Step();
  EXPECT_EQ(flying->Count(), 3);
  EXPECT_TRUE(next[0].IsAlive() && !next[1].Has<Disposing>() && more[0].Has<Disposing>() && more[1].Has<Disposing>());
}

TEST_F(PayloadTest, MessagesAndChangesTravelWithTheAttack) {
  const Entity unit = AddFighter({});
  unit.Set<Busy>();
  const Entity container = AddContainer();
  container.Set(WaitingInteraction{});
  const Entity letter = AddPayload(container), change = AddPayload(container);
  PackMessage(letter, CameraShakeMessage{1, 2, 3}, true);
  change.Set<EntityLink>(unit);
  Mark<UnpackDisableComponentSystem, Busy>(change);
  Mark<UnpackSetComponentSystem, Controlled>(change);
  Mark<UnpackSetComponentSystem, Disposing>(change);
  std::vector<CameraShakeMessage> shakes;
  const auto hearing = world.Subscribe<CameraShakeMessage>([&](const auto& shake) { shakes.push_back(shake); });
  Step();
  EXPECT_TRUE(shakes.empty() && unit.IsEnabled<Busy>());

  container.Disable<WaitingInteraction>();
  Step(2);
  ASSERT_EQ(shakes.size(), 1u);
  EXPECT_EQ(shakes[0].time, 3);
  EXPECT_TRUE(letter.Has<Disposing>() && !letter.Has<CameraShakeMessage>());
  EXPECT_TRUE(!unit.IsEnabled<Busy>() && unit.IsEnabled<Controlled>() && !unit.Has<Disposing>());
  EXPECT_TRUE(change.Has<Disposing>());
}

// Where attacks of each kind take place, for a source at (100, 0) with a body of 8 and a target at (200, 0).
TEST_F(PayloadTest, EachKindOfAttackHasItsPlaceAndDirection) {
  const Entity source = AddFighter({100, 0}, TargetType::PLAYER), enemy = AddFighter({200, 0});
  source.Set(LineOfSight{vec2(0, -1)});
  Step(4);  // the crowd gets to know them
  const struct {
    const char* what;
    std::function<void(Entity host, Entity container)> set;
    std::optional<vec2> place, direction;
  } cases[] = {
      {"melee, at the target", [&](Entity, Entity container) { container.Set(Target{enemy}); }, vec2(200, 0), {}},
      {"melee, without one", [](Entity, Entity) {}, vec2(100, 0), {}},
      {"shot along an angle",
       [](Entity host, Entity) {
         host.Set(Ranged{});
         host.Set<Linear>();
         host.Set<Untargeted>();
         host.Set(FixedAngle{90});
       },
       vec2(100, 0), vec2(0, 1)},
      {"as one looks", [](Entity host, Entity) { host.Set<Linear>(); }, vec2(100, 0), vec2(0, -1)},
      {"as one walked last",
       [&](Entity host, Entity) {
         host.Set<Linear>();
         host.Set(Marker<Velocity>{});
         source.Set(Ecs::Markable<vec2, Velocity>{vec2(-30, 0)});
       },
       vec2(100, 0), vec2(-1, 0)},
      {"somewhere near, with no room for it",
       [](Entity host, Entity) {
         host.Set(Ranged{});
         host.Set<Untargeted>();
         host.Set(Radius{5});
       },
       {},
       {}},
      {"instant, a way off",
       [](Entity host, Entity container) {
         host.Set(Instant{20, 20});
         container.Set(Direction{{1, 0}});
       },
       vec2(128, 0),
       {}},
      {"instant, on the nearest enemy", [](Entity host, Entity) { host.Set(Instant{}); }, vec2(200, 0), {}},
      {"instant, on any enemy",
       [](Entity host, Entity) {
         host.Set(Instant{0, 0, true});
         host.Set(Radius{100});
       },
       vec2(200, 0),
       {}},
  };
  for (const auto& [what, set, place, direction] : cases) {
    const Entity host = world.CreateEntity(), container = AddContainer(host), payload = AddPayload(container);
    host.Set(Attack{1});
    host.Set(TargetType{TargetType::ENEMY});
    container.Set(Source{source});
    container.Set(CreatedBy{host});
    set(host, container);
    Step();
    ASSERT_TRUE(payload.Has<Position>()) << what;
    const vec2 found = payload.Get<Position>().value;
    EXPECT_NEAR(glm::distance(found, place.value_or(vec2(100, 0))), place ? 0 : 9, 0.001f) << what;
    const auto* way = payload.TryGet<Direction>();
    ASSERT_EQ(way != nullptr, direction.has_value()) << what;
    EXPECT_TRUE(!way || glm::distance(way->value, *direction) < 0.001f) << what;
  }
}

TEST_F(PayloadTest, AnInstantAttackWithoutAPlaceComesToNothing) {
  const Entity host = world.CreateEntity(), container = AddContainer(host), payload = AddPayload(container);
  host.Set(Attack{1});
  host.Set(Instant{});
  container.Set(Source{AddFighter({}, TargetType::PLAYER)});
  Step();
  EXPECT_TRUE(payload.IsEnabled<Payload>() && payload.Has<Disposing>());
}

// A preparation shows where the attack will be, but leaves its target open.
TEST_F(PayloadTest, PreparedAttacksKeepTheirPlaceAndLoseTheirTarget) {
  const Entity source = AddFighter({}, TargetType::PLAYER), enemy = AddFighter({100, 0}), host = world.CreateEntity();
  host.Set(Attack{1});
  const Entity container = AddContainer(host), payload = AddPayload(container);
  container.Set(Source{source});
  container.Set(Target{enemy});
  container.Set(Preparing{});
  payload.Set(Target{enemy});
  Step();
  enemy.Get<Position>().value = {0, 300};
  Step();
  EXPECT_EQ(payload.Get<Position>().value, vec2(100, 0));
  EXPECT_TRUE(!payload.Has<Target>() && !container.Has<Target>() && payload.IsEnabled<Payload>());
  container.Remove<Preparing>();
  Step();
  EXPECT_FALSE(payload.IsEnabled<Payload>());
  EXPECT_EQ(payload.Get<Position>().value, vec2(100, 0));
}

TEST_F(PayloadTest, AGrowingCircleReachesEverybodyOnceAndInTurn) {
  const Entity near = AddFighter({15, 0}), far = AddFighter({40, 0}), outside = AddFighter({80, 0});
  const Entity friendOfTheirs = AddFighter({0, 15}, TargetType::PLAYER);
  Step(4);
  const Entity area = world.CreateEntity();
  area.Set(CircleAreaExpansion{2, 50, 0.4f, 0});
  area.Set(AffectedTargets::Get());
  const Entity container = AddContainer(area);
  container.Set(WaitingInteraction{});
  const auto release = world.Subscribe<FinishForMessage>(
      [](const FinishForMessage& message) { message.awaiter.Disable<WaitingInteraction>(); });
  const Entity blow = AddPayload(container), circle = AddPayload(container);
  blow.Set(Damage{20, DamageType::Magical});
  blow.Set(TargetType{TargetType::ENEMY});
  circle.Set(Position::Of({}));
  circle.Set(CircleArea{});
  circle.Set(ClonePayloads{.damage = blow, .mult = 0.5f, .clonesCount = 1, .clonees = {blow}});

  Step(8);
  EXPECT_EQ(near.Get<Health>().current, 90);
  EXPECT_EQ(far.Get<Health>().current, 100);
  Step(20);
  EXPECT_EQ(near.Get<Health>().current, 90);
  EXPECT_EQ(far.Get<Health>().current, 90);
  EXPECT_EQ(outside.Get<Health>().current, 100);
  EXPECT_EQ(friendOfTheirs.Get<Health>().current, 100);
  EXPECT_TRUE(area.Has<Disposing>() && container.Has<Disposing>());
}

}  // namespace
}  // namespace Systems
