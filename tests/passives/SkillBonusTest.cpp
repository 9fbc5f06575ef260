#include "PassivesFixture.h"
#include "assets/Passives.h"
#include "assets/Statuses.h"
#include "data/Movement.h"

namespace Systems {
namespace {

struct SkillBonusTest : PassivesTest {
  SkillBonusTest() { Start(); }
};

TEST_F(SkillBonusTest, BendsSkillsWithASharedTag) {
  const std::string damage = R"("triggertags": "Fire, Ice", "mechanic": "DamageBonus", "parameters": )",
                    cooldown = R"("triggertags": "Fire, Ice", "mechanic": "CooldownReduceBonus", "parameters": )",
                    shot = R"("tags": "Shot, Fire", "cooldown": 2, "mechanic": "Linear", "parameters": {"damage": 8})";
  const auto attack = [](Entity skill) { return skill.Get<Attack>().damage.Get(); };
  const auto wait = [](Entity skill) { return skill.Get<Cooldown>().value.Get(); };
  const struct {
    std::string row, skill;
    std::function<float(Entity)> number;
    float with;
  } cases[] = {
      {damage + R"({"value": 25, "percentage": true})", shot, attack, 10},
      {damage + R"({"value": 25, "percentage": false})", shot, attack, 33},
      {damage + R"({"value": 50, "percentage": true})",
       R"("tags": "Fire", "mechanic": "FireBurns", "parameters": {"burnTime": 1, "burnDamage": 4, "burnTick": 1})",
       [](Entity skill) { return skill.Get<FireBurns>().burnDamage.Get(); }, 6},
      {damage + R"({"value": 50, "percentage": true})",
       R"("tags": "Ice", "mechanic": "BurningGround",
          "parameters": {"damage": 2, "duration": 1, "tick": 1, "effect": "", "radius": 9})",
       [](Entity skill) { return skill.Get<BurningGroundData>().damage.Get(); }, 3},
      {cooldown + R"({"value": 20, "percentage": true})", shot, wait, 1.6f},
      {cooldown + R"({"value": 0.5, "percentage": false})", shot, wait, 1.5f},
  };
  for (const auto& [row, skillRow, number, with] : cases) {
    SCOPED_TRACE(row);
    const Entity early = Give(skillRow);
    const float without = number(early);
    const Entity passive = Give(row), late = Give(skillRow);
    const Entity other = Give(R"("tags": "Shot", "cooldown": 2, "mechanic": "Linear", "parameters": {"damage": 8})");
    for (const Entity skill : {early, late}) EXPECT_FLOAT_EQ(number(skill), with);
    EXPECT_EQ(attack(other) + wait(other), 10);
    passive.Set<Stashed>();
    for (const Entity skill : {early, late}) EXPECT_EQ(number(skill), without);
    passive.Remove<Stashed>();
    EXPECT_FLOAT_EQ(number(early), with);
    for (const Entity gone : {early, passive, late, other}) gone.Set<Disposing>();
  }
}

struct SummonTest : SkillBonusTest {
  Entity Summon() {
    const Entity bee = world->CreateEntity(), sting = world->CreateEntity();
    bee.Set(TargetType{TargetType::PLAYER});
    bee.Set(UnitClass{});
    bee.Set(ScenoComponent{});
    sting.Set(Owner{bee});
    sting.Set(Attack{10.f});
    bee.Set(RVOAgent{});
    bee.Set(CreatedBy{hive});
    bee.Set(Source{player});
    return bee;
  }
  // All damage that the unit can do.
  float StrengthOf(Entity unit) {
    float sum = 0;
    world->GetEntities().With<Attack>().Without<Disposing>().ForEach([&](Entity skill) {
      if (skill.Get<Owner>().value == unit) sum += skill.Get<Attack>().damage;
    });
    return sum;
  }

  const Entity hive = Give(R"("tags": "Summon", "mechanic": "CompleteFreeze")");
};

TEST_F(SummonTest, AllHurtMoreForAsLongAsTheCardIsThere) {
  hive.Set(Summoner{});
  const char* rows[] = {
      R"("triggertags": "Summon", "mechanic": "DamageBonus", "parameters": {"value": 50, "percentage": true})",
      R"("mechanic": "QualityBonus", "parameters": {"quality": 2, "value": 50, "percentage": true})"};
  for (const char* row : rows) {
    SCOPED_TRACE(row);
    const Entity early = Summon(), first = Give(row), late = Summon();
    for (const Entity bee : {early, late}) EXPECT_EQ(StrengthOf(bee), 15);
    const Entity second = Give(row);
    first.Set<Disposing>();
    for (const Entity bee : {early, late}) EXPECT_EQ(StrengthOf(bee), 15) << "by the other one";
    EXPECT_EQ(StrengthOf(Summon()), 15);
    second.Set<Disposing>();
    EXPECT_EQ(StrengthOf(Summon()), 10);
  }
}

TEST_F(SummonTest, LearnWhatTheirSummonerTeaches) {
  const Entity passive = Give(R"("mechanic": "AddSkillToSummons", "parameters": {"rowID": "sting"} },
      { "name": "sting", "mechanic": "Linear", "parameters": {"damage": 5})");
  passive.Set<Stashed>();
  const Entity early = Summon();
  passive.Remove<Stashed>();
  const Entity late = Summon();
  for (const Entity bee : {early, late}) EXPECT_EQ(StrengthOf(bee), 15);
  passive.Set<Stashed>();
  for (const Entity bee : {early, late}) EXPECT_EQ(StrengthOf(bee), 10);
}

}  // namespace
}  // namespace Systems
