/*
 * Checks how a skill's attack is put together, held back and released. A test gives a skill, runs
 * SkillExecutionSystem by hand and reads the outcome from the entities: Cooling on the skill shows
 * that it fired, and what the attack brings along hangs as Payload entities in a PayloadContainer,
 * which names its host. PayloadsOf follows those links backwards from payload to host. Busy on the
 * owner or Cooling on the skill would block the next round, so tests that fire repeatedly clear
 * them where needed.
 */
#include "Arena.h"
#include "assets/Passives.h"
#include "combat/skills/EffectSystems.h"
#include "combat/skills/SpecialAttacks.h"
#include "data/Projectiles.h"
#include "data/Visuals.h"

namespace Systems {
namespace {

struct AttackTest : ArenaTest {
  // What waits in the containers of the skill's attacks.
  std::set<std::string> PayloadsOf(Entity host) {
    std::set<std::string> payloads;
    for (const Entity payload : All<Payload>()) {
      if (payload.Get<Payload>().owner.Get<PayloadContainer>().host != host) continue;
      // The first match names the payload. Damage is appended later whatever the name, so a shot
      // that already carried some would read "shot 12" and fail to match a plain "shot".
      std::string text = payload.Has<Projectile>()           ? "shot"
                         : payload.Has<Damage>()             ? "damage"
                         : payload.Has<Instant>()            ? "strike"
                         : payload.Has<EffectCreator>()      ? "effect " + payload.Get<EffectCreator>().address
                         : payload.Has<SoundClip>()          ? "sound"
                         : payload.Has<CameraShakeMessage>() ? "shake"
                         : payload.Has<ChargeMessage>()      ? "charge"
                         : payload.Has<MeteoriteMessage>()   ? "fire"
                         : payload.Has<SummonerMessage>()    ? "summon"
                                                             : "?";
      if (payload.Has<Damage>()) text += fmt::format(" {}", payload.Get<Damage>().amount.Get());
      // The set would swallow a second payload with the same text, so a failed insert is reported
      // here.
      EXPECT_TRUE(payloads.insert(text).second) << text;
    }
    return payloads;
  }
};

TEST_F(AttackTest, ConsistsOfWhatTheSkillAsksFor) {
  const Entity enemy = field.AddEnemy({80, 0});
  field.Live(0.2f);
  const std::pair<const char*, std::set<std::string>> cases[] = {
      {"pebble", {"shot", "sound"}},
      {"claw", {"damage 12", "effect claw", "sound"}},
      {"beehive", {"summon", "effect summon", "sound"}},
      {"lightning", {"strike"}},
      {"stomp", {"shot", "sound", "shake"}},
      {"ram", {"charge", "effect rush", "sound"}},
      {"meteorite", {"shot", "sound"}},  // it shakes where it lands
      {"lava burst", {"effect lava-burst", "sound", "shake"}},
  };
  for (const auto& [name, payloads] : cases) {
    const Entity skill = Give(player, name);
    Run<SkillExecutionSystem>();
    // Payloads are filtered by host, so what earlier skills in the table left in the world does
    // not mix in.
    EXPECT_EQ(PayloadsOf(skill), payloads) << name;
    EXPECT_TRUE(skill.Has<Cooling>()) << name;
    skill.Set<Disposing>();
    // A Busy owner holds back the next skill, so the flag must be cleared before the next round.
    player.Disable<Busy>();
  }
  EXPECT_TRUE(enemy.IsAlive());
}

// Shots, strikes and bursts bring their damage along when they have been released.
TEST_F(AttackTest, GivesDamageToWhatItReleases) {
  field.AddEnemy({30, 0});
  field.Live(0.2f);
  Give(player, "lightning");
  Run<SkillExecutionSystem>();
  const Entity strike = The<Instant, Payload>();
  Run<InstantSkillSystem>();
  EXPECT_EQ(PayloadsOf(strike).size(), 0u);
  // Disabling Payload is the release: until then InstantSkillSystem leaves the strike without
  // payloads.
  strike.Disable<Payload>();
  // Run makes a new system each time, so whatever the second run knows of the first is in the
  // world. Anything handed out twice would fail as a duplicate in PayloadsOf.
  for (int i = 0; i < 2; ++i) Run<InstantSkillSystem>();
  Run<FillAttacksSystem>();
  EXPECT_EQ(PayloadsOf(strike), (std::set<std::string>{"damage 24", "effect lightning", "sound", "shake"}));

  // The container that FillAttacksSystem works on, built by hand: a host, a source and the
  // AcceptsModifications mark. The 5 of the host's Attack must come back as "damage 5".
  const Entity meteor = world.CreateEntity(), container = world.CreateEntity();
  meteor.Set(Attack{5.f});
  meteor.Set(Meteorite{});
  container.Set(PayloadContainer{meteor});
  container.Set(Source{player});
  container.Set<AcceptsModifications>();
  Run<FillAttacksSystem>();
  EXPECT_EQ(PayloadsOf(meteor), (std::set<std::string>{"damage 5", "fire"}));
}

TEST_F(AttackTest, WaitsUntilTheOwnerCanAct) {
  field.AddEnemy({30, 0});
  field.Live(0.2f);
  const Entity skill = Give(player, "claw");
  // Cooling is the sign of a shot. Removing it again keeps one answer from spoiling the next.
  const auto fires = [&] {
    Run<SkillExecutionSystem>();
    const bool fired = skill.Has<Cooling>();
    skill.Remove<Cooling>();
    return fired;
  };
  // Sets one component at a time, expects silence and takes it off again, so each is tested alone.
  // The fold stops at the first one that fails to hinder. The types travel as type_identity
  // arguments so that they can be deduced.
  const auto hinder = [&]<class... T>(Entity whom, std::type_identity<T>...) {
    return ((whom.Set<T>(), !fires() && (whom.Remove<T>(), true)) && ...);
  };
  EXPECT_TRUE(hinder(player, std::type_identity<Busy>(), std::type_identity<Casting>(), std::type_identity<Stunned>(),
                     std::type_identity<Pushed>(), std::type_identity<OutOfRange>()));
  EXPECT_TRUE(hinder(skill, std::type_identity<Stashed>(), std::type_identity<Disabled>(),
                     std::type_identity<DoesNotStack>(), std::type_identity<InProgressSkill>(),
                     std::type_identity<WaitingInteraction>(), std::type_identity<OutOfRange>()));
  // The counterpart: with every hindrance gone the same skill fires, so the refusals above were
  // not due to something else.
  EXPECT_TRUE(fires());
  player.Dispose();
  EXPECT_FALSE(fires());
  EXPECT_TRUE(skill.Has<Disposing>());
}

TEST_F(AttackTest, NeedsATargetWithinReach) {
  // The gap between the bodies is 67 - 9 - 8 = 50, which makes 50 the smallest radius that
  // reaches; the limit itself counts as within reach.
  const Entity enemy = field.AddUnit({67, 0}, TargetType::ENEMY | TargetType::GROUND, 8, 0),
               skill = Give(player, "ram");
  field.Live(0.2f);
  const auto reaches = [&](float radius) {
    skill.Set(Radius{radius});
    Run<SkillExecutionSystem>();
    player.Disable<Busy>();
    const bool fired = skill.Has<Cooling>();
    skill.Remove<Cooling>();
    return fired;
  };
  EXPECT_FALSE(reaches(49.9f));
  EXPECT_TRUE(reaches(50));  // the bodies are 9 and 8 wide
  // The expects exactly one container, so the attempt at 49.9 must have left none behind.
  EXPECT_EQ(The<PayloadContainer>().Get<Target>().value, enemy);
  // Who has chosen a target keeps to it.
  player.Set(Target{field.AddEnemy({300, 0})});
  // The enemy at 67 could still be hit with this radius, but the chosen one at 300 is too far away
  // and nobody replaces it.
  EXPECT_FALSE(reaches(50));
}

TEST_F(AttackTest, KeepsToTheLimitOfShots) {
  const Entity skill = Give(player, "moons");
  const auto limit = static_cast<size_t>(Database::Projectile::Require("moon").maxProjectiles().Get());
  // Two rounds more than the limit allows. There is no enemy and Busy is not cleared, so the skill
  // must fire without a target and leave its owner free.
  for (size_t i = 0; i < limit + 2; ++i) {
    Run<SkillExecutionSystem>();
    skill.Remove<Cooling>();
  }
  EXPECT_EQ(All<Projectile>().size(), limit);
  // A shot marked Disposing no longer counts towards the limit but is still found by All, hence
  // limit + 1 afterwards.
  All<Projectile>()[0].Set<Disposing>();
  Run<SkillExecutionSystem>();
  EXPECT_EQ(All<Projectile>().size(), limit + 1);
}

TEST_F(AttackTest, HangsBehindAChainOfEffects) {
  const Entity skill = Give(player, "claw");
  const RowId id = skill.Get<HasEffect>().id;
  skill.Remove<HasEffect>();
  skill.Set(EffectChain{{id, id, id}, {TriggerType::Start, TriggerType::Event, TriggerType::End}});
  Run<SkillExecutionSystem>();
  const auto effects = All<EffectCreator>();
  ASSERT_EQ(effects.size(), 3u);
  // From the damage outwards, each thing hangs in the container of the effect before it.
  Entity thing = The<Damage>().Get<Payload>().owner;
  // Walks from the last effect to the first; testing before the decrement ends the unsigned count
  // at 0 without wrapping. The container of effects[0] never waits, while the other two wait until
  // a TriggeredMessage names their effect.
  for (size_t i = effects.size(); i-- > 0;) {
    const Entity container = thing.Get<Payload>().owner;
    EXPECT_EQ(container.Get<PayloadContainer>().host, effects[i]);
    EXPECT_EQ(container.IsEnabled<WaitingInteraction>(), i > 0);
    world.Publish(TriggeredMessage{effects[i]});
    EXPECT_FALSE(container.IsEnabled<WaitingInteraction>());
    thing = effects[i];
  }
  EXPECT_EQ(thing.Get<Payload>().owner.Get<PayloadContainer>().host, skill);
}

// As those of whoever has left the world meanwhile.
TEST_F(AttackTest, ShowsNoEffectThatHasNoPlace) {
  const Entity effect = DataAccess::EntityFacade::GetEffect(world, "claw");
  // A newly made entity has no position to offer the effect.
  effect.Set(Source{world.CreateEntity()});
  Run<CreateEffectSystem>();
  EXPECT_TRUE(effect.Has<Disposing>());
}

TEST_F(AttackTest, LandsWithTheAnimationOfItsUnit) {
  const Entity enemy = field.AddEnemy({12, 0});
  enemy.SetDisabled<Busy>();
  enemy.Set(Interactor{false});
  field.Live(0.2f);
  const Entity skill =
      DataAccess::UnitFactory::CreateMelee(Database::Unit::Require("Zombie"), enemy, enemy.Get<TargetType>());
  skill.Remove<Cooling>();
  // Plays the part of the view: it answers the start of the attack with StartedMessage. From then
  // on TriggeredMessage releases the blow and FinishedMessage releases the skill, in that order.
  const auto view = world.Subscribe<AttackStartedMessage>([&](const auto& message) {
    EXPECT_EQ(message.source, enemy);
    EXPECT_EQ(message.target, player);
    EXPECT_EQ(message.animation, UnitAnimation::Attack);
    world.Publish(StartedMessage{enemy});
  });
  Run<SkillExecutionSystem>();
  const Entity blow = The<PayloadContainer>();
  EXPECT_TRUE(enemy.IsEnabled<Busy>() && blow.IsEnabled<WaitingInteraction>() && skill.IsEnabled<WaitingInteraction>());
  world.Publish(TriggeredMessage{enemy});
  EXPECT_TRUE(!blow.IsEnabled<WaitingInteraction>() && skill.IsEnabled<WaitingInteraction>());
  world.Publish(FinishedMessage{enemy});
  EXPECT_FALSE(skill.IsEnabled<WaitingInteraction>());
}

}  // namespace
}  // namespace Systems
