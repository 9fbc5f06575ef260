#include "PassivesFixture.h"

#include "data/Drops.h"
#include "data/Interactions.h"
#include "data/Projectiles.h"
#include "passives/AnswerSystems.h"

namespace Systems {
namespace {

struct AnswerTest : PassivesTest {
  AnswerTest() { Start(); }
  // What was delivered since the last question: "3 Heal ".
  std::string Delivered() {
    std::string text;
    world->GetEntities().With<Damage, Target>().ForEach([&](Entity payload) {
      const Damage& damage = payload.Get<Damage>();
      text += fmt::format("{} {} ", damage.amount.Get(), Core::ToString(damage.type.Get()));
    });
    for (const Entity old : copyOf(world->GetEntities().With<Damage, Target>().AsSet()->GetEntities())) old.Dispose();
    return text;
  }
  Entity MakeEnemy() {
    const Entity enemy = world->CreateEntity();
    enemy.Set(TargetType{TargetType::ENEMY | TargetType::GROUND});
    enemy.Set(UnitClass{});
    enemy.Set(Health{30});
    return enemy;
  }
};

TEST_F(AnswerTest, ShotsHurtMoreWithEachFurtherHit) {
  const Entity skill = Give(R"("tags": "Shot, Fire", "mechanic": "Linear", "parameters": {"damage": 10})");
  const struct {
    std::string row;
    std::vector<float> hits;
  } cases[] = {
      {R"("perHit": 5})", {10, 15, 20, 25}},
      {R"("perHit": 10, "percentage": true})", {10, 11, 12, 13}},
      {R"("perHit": 5}, "triggertags": "Fire, Ice")", {10, 10, 10}},
      {R"("perHit": 5}, "triggertags": "Fire, Shot")", {10, 15, 20}},
  };
  for (const auto& [row, hits] : cases) {
    SCOPED_TRACE(row);
    const Entity passive = Give(R"("mechanic": "PerHitBonus", "parameters": {)" + row);
    const Entity shot = world->CreateEntity(), container = world->CreateEntity(), damage = world->CreateEntity();
    shot.Set(Source{player});
    shot.Set(CreatedBy{skill});
    container.Set(PayloadContainer{shot});
    container.Set(WaitingInteraction{});
    damage.Set(Payload{container});
    damage.Set(Damage{10.f});
    Entity delivered;
    for (const float hit : hits) {
      world->Publish(ProjectileHitMessage{shot});
      EXPECT_FLOAT_EQ(damage.Get<Damage>().amount, hit);
      // A copy goes to whom it has hit, and stays as it is.
      if (delivered) {
        EXPECT_FLOAT_EQ(delivered.Get<Damage>().amount, 1);
      }
      const Entity copy = world->CreateEntity();
      copy.Set(PayloadContainer{shot});
      copy.Set(WaitingInteraction{});
      delivered = world->CreateEntity();
      delivered.Set(Payload{copy});
      delivered.Set(Damage{1.f});
    }
    passive.Set<Disposing>();
  }
}

TEST_F(AnswerTest, PickupsDoMore) {
  const std::string boost = R"("mechanic": "PickupsBoostBonus", "parameters": {"pickup": )";
  Give(boost + R"("Health", "value": 5})");
  const Entity share = Give(boost + R"("Health", "value": 20, "percentage": true})");
  Give(boost + R"("HighSpeed", "value": 2})");
  const auto collect = [&](PickupType type) {
    const Entity drop = world->CreateEntity();
    drop.Set(type);
    drop.Set(Heal{30});
    drop.Set(HighSpeed{8, 3});
    world->Publish(DropCollectingMessage{player, drop});
    return fmt::format("{} {} {}", drop.Get<Heal>().value.Get(), drop.Get<HighSpeed>().value.Get(),
                       drop.Get<HighSpeed>().time.Get());
  };
  EXPECT_EQ(collect(PickupType::Health), "42 8 3");
  EXPECT_EQ(collect(PickupType::HighSpeed), "30 8 5");
  EXPECT_EQ(collect(PickupType::Coins), "30 8 3");
  share.Set<Stashed>();
  EXPECT_EQ(collect(PickupType::Health), "35 8 3");
}

TEST_F(AnswerTest, PickupsMakeTheirCollectorStronger) {
  Give(R"("mechanic": "DamageOnDropCollection", "parameters": {"value": 20, "percentage": true, "duration": 3})");
  std::string asked;
  const auto heard = world->Subscribe<CreateMessage<AttackDamageStatus>>([&](const auto& message) {
    asked += fmt::format("{} {} {} ", message.status.value, message.time, message.target == player);
  });
  world->Publish(DropCollectedMessage{player, PickupType::Coins});
  world->Publish(DropCollectedMessage{MakeEnemy(), PickupType::Coins});
  EXPECT_EQ(asked, "20 3 true ");
}

TEST_F(AnswerTest, DeathsOfEnemiesHeal) {
  Give(R"("mechanic": "HealOnEnemyDeath", "parameters": {"value": 10, "percentage": true})");
  const Entity flat = Give(R"("mechanic": "HealOnEnemyDeath", "parameters": {"value": 3})");
  world->Publish(DiedMessage{player});
  EXPECT_EQ(Delivered(), "");
  world->Publish(DiedMessage{MakeEnemy()});
  EXPECT_EQ(Delivered(), "10 Heal 3 Heal ");
  flat.Set<Disposing>();
  world->Publish(DiedMessage{MakeEnemy()});
  EXPECT_EQ(Delivered(), "10 Heal ");
}

TEST_F(AnswerTest, NobodyOutlivesALostBattle) {
  const Entity enemy = MakeEnemy();
  const auto end = [&](bool lost) {
    world->Set(WinState{true, lost});
    return enemy.Get<Health>().current.Get();
  };
  EXPECT_EQ(end(false), 30);
  Give(R"("mechanic": "KillEnemiesOnVictory")");
  EXPECT_EQ(end(true), 30);
  EXPECT_EQ(end(false), 0);
  EXPECT_EQ(player.Get<Health>().current, 50);
}

TEST_F(AnswerTest, AShieldInPlaceOfDeath) {
  const std::string row = R"("cooldown": 30, "mechanic": "ShieldOnDeath", "parameters": {"time": 2})";
  const Entity one = Give(row), two = Give(row);
  float shielded = 0;
  const auto heard =
      world->Subscribe<CreateMessage<Fight::Statuses::Shield>>([&](const auto& message) { shielded += message.time; });
  const auto shield = Norvec::Make<ShieldOnDeathSystem>(*world);
  const auto die = [&] {
    player.Get<Health>().current.Set(-20);
    shield->Run(0.02f);
    return player.Get<Health>().current.Get();
  };
  EXPECT_EQ(die(), 1);
  EXPECT_EQ(shielded, 2);
  EXPECT_TRUE(one.Has<Cooling>() != two.Has<Cooling>());
  EXPECT_EQ(die(), 1);
  EXPECT_EQ(die(), -20);
}

TEST_F(AnswerTest, KnockingAboutHurtsAtIntervals) {
  const std::string row = R"("mechanic": "KnockAroundDamage", "parameters": {"damageAmount": 4})";
  Give(row);
  const Entity enemy = MakeEnemy(), other = MakeEnemy(), knock = world->CreateEntity();
  knock.Set(Target{enemy});
  knock.Set(Direction{});
  KnockedBy by;
  by.knockers.Add(other);
  by.knockers.Add(player);
  knock.Set(by);
  const auto system = Norvec::Make<KnockAroundDamageSystem>(*world);
  system->Run(0.02f);
  EXPECT_EQ(Delivered(), "4 Physical ");
  Give(row);
  system->Run(0.02f);
  EXPECT_EQ(Delivered(), "4 Physical ");  // by the second skill alone
}

TEST_F(AnswerTest, SkillsOfOneQualityHurtMore) {
  const std::string attack = R"("isActive": true, "tags": "Shot", "mechanic": "Linear", "parameters": {"damage": 10})";
  const Entity early = Give(attack);
  const std::string row = R"("mechanic": "QualityBonus", "parameters": {"value": 20, "percentage": true, "quality": )";
  const Entity passive = Give(row + "2}"), late = Give(attack);
  Give(row + "3}");
  for (const Entity skill : {early, late}) EXPECT_EQ(skill.Get<Attack>().damage, 12);
  passive.Set<Stashed>();
  for (const Entity skill : {early, late}) EXPECT_EQ(skill.Get<Attack>().damage, 10);
}

TEST_F(AnswerTest, CardsHelpThoseBesideThem) {
  const std::string attack = R"("cooldown": 2, "mechanic": "Linear", "parameters": {"damage": 10})",
                    booster = R"("mechanic": "InventoryNeighboursBooster", "parameters": {"value": 20, "stat": )";
  std::vector<Entity> cards;
  for (const std::string& row : {attack, attack, booster + R"("attack"})", attack, booster + R"("cooldown"})", attack})
    cards.push_back(Give(row));
  const auto arrange = [&](std::vector<int> order) {
    for (size_t i = 0; i < order.size(); ++i)
      cards[static_cast<size_t>(order[i])].Set(SortingOrder{static_cast<int>(i)});
    world->Publish(SkillsReorderMessage{});
  };
  const auto state = [&] {
    std::string text;
    for (const int card : {0, 1, 3, 5})
      text += fmt::format("{}/{} ", cards[static_cast<size_t>(card)].Get<Attack>().damage.Get(),
                          cards[static_cast<size_t>(card)].Get<Cooldown>().value.Get());
    return text;
  };
  arrange({0, 1, 2, 3, 4, 5});
  EXPECT_EQ(state(), "10/2 12/2 12/1.6 10/1.6 ");
  arrange({2, 0, 1, 3, 4, 5});
  EXPECT_EQ(state(), "12/2 10/2 10/1.6 10/1.6 ");
  cards[4].Set<Disposing>();
  EXPECT_EQ(state(), "12/2 10/2 10/2 10/2 ");
}

}  // namespace
}  // namespace Systems
