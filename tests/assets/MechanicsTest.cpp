#include "FactoryFixture.h"

#include <gmock/gmock.h>

namespace DataAccess {
namespace {

TEST_F(SmallFactoriesTest, FillTheComponentsOfEveryMechanic) {
  const struct {
    std::string_view mechanic, parameters;
    Lines components;
  } cases[] = {
      {"Homing", R"("damage": 3)", {"ActiveSkill", "Radius 1000", "Attack 3"}},
      {"Boomerang", R"("damage": 3)", {"ActiveSkill", "Radius inf", "Attack 3", "Untargeted", "Linear", "Boomerang"}},
      {"Linear", R"("damage": 3)", {"ActiveSkill", "Radius inf", "Attack 3", "Untargeted", "Linear"}},
      {"FixedAngle",
       R"("damage": 3, "angle": 45)",
       {"ActiveSkill", "Radius inf", "Attack 3", "Untargeted", "Linear", "FixedAngle 45"}},
      {"Splash", R"("radius": 3, "mult": 4)", {"Splash 3 4"}},
      {"Knockback", R"("speed": 3, "acceleration": -4)", {"Knockback 3 -4 3.40282e+38"}},
      {"DamageBonus", R"("value": 3, "percentage": true)", {"Bonus 3 true", "DamageBonus"}},
      {"StatBonus",
       R"("value": 3, "percentage": true, "stat": "Armor")",
       {"Bonus 3 true", "Stat Armor", "Untriggered"}},
      {"MeleeAoe", R"("damage": 3)", {"ActiveSkill", "Radius inf", "Attack 3"}},
      {"MaxHitBonus", R"("value": 3)", {"Bonus 3 false", "MaxCollisionsBonus"}},
      {"Duplicator", R"("value": 3)", {"Bonus 3 false", "DuplicateProjectilesBonus 360 true"}},
      {"Duplicator",
       R"("value": 3, "percentage": true, "maxAngle": 90, "equidistant": false)",
       {"Bonus 3 true", "DuplicateProjectilesBonus 90 false"}},
      {"Savings", R"("value": 3)", {"Savings 3"}},
      {"ChainDeath", "", {"ChainDeath true 0.5"}},
      {"ChainDeath", R"("onlyUntargeted": false, "damageMultiplier": 3)", {"ChainDeath false 3"}},
      {"CompleteFreeze", "", {"CompleteFreeze 1"}},
      {"CompleteFreeze", R"("durationMult": 3)", {"CompleteFreeze 3"}},
      {"FireBurns", R"("burnTime": 3, "burnDamage": 4, "burnTick": 5)", {"FireBurns 3 4 5"}},
      {"Summon", R"("radius": 3, "unit": "bee")", {"ActiveSkill", "Radius 3", "Summoner bee 0 true"}},
      {"Summon",
       R"("radius": 3, "unit": "bee", "capacity": 4, "isAttacker": false)",
       {"ActiveSkill", "Radius 3", "Summoner bee 4 false"}},
      {"Meteorite",
       R"("startHeight": 3, "attackRadius": 4, "damage": 5, "burnDamage": 6, "radius": 7, "burnDuration": 8, "burnTick": 9)",
       {"ActiveSkill", "Untargeted", "TopDown 3", "Radius 4", "Attack 5", "Meteorite 7 6 8 9"}},
      {"Deflektor", "", {"Deflektor 0 0 true"}},
      {"Deflektor", R"("angle": 3, "step": 4, "randomize": false)", {"Deflektor 3 4 false"}},
      {"StatBonusTriggered", R"("perSkill": 3)", {"Stat None", "Bonus 3 false"}},
      {"StatBonusTriggered", R"("perSkill": 3, "percentage": true, "stat": "Money")", {"Stat Money", "Bonus 3 true"}},
      {"PerHitBonus", R"("perHit": 3, "percentage": true)", {"Bonus 3 true", "PerCollisionBonus"}},
      {"PerSkillLevelBonus", R"("value": 3)", {"Stat None", "PerSkillLevel 1 2", "Bonus 3 false"}},
      {"PerSkillLevelBonus",
       R"("value": 3, "multiplier": 4, "fromLevel": 5, "stat": "Health")",
       {"Stat Health", "PerSkillLevel 4 5", "Bonus 3 false"}},
      {"Burst", R"("value": 3)", {"Bonus 3 false", "BurstProjectileBonus 0.1 false"}},
      {"Burst",
       R"("value": 3, "delay": 4, "soundOnEveryShot": true)",
       {"Bonus 3 false", "BurstProjectileBonus 4 true"}},
      {"PerSessionBonus", R"("value": 3, "stat": "Money")", {"Stat Money", "PerSessionBonus", "Bonus 3 false"}},
      {"ShopSlotsBonus", R"("value": 3)", {"SlotsBonus", "Bonus 3 false"}},
      {"LowHpBoost",
       R"("value": 3, "threshold": 4, "stat": "Damage")",
       {"Stat Damage", "LowHpBoost 4 false", "Bonus 3 false"}},
      {"PickupsBoostBonus", R"("value": 3)", {"PickupType Undefined", "PickupsBoost", "Bonus 3 false"}},
      {"PickupsBoostBonus", R"("value": 3, "pickup": "Coins")", {"PickupType Coins", "PickupsBoost", "Bonus 3 false"}},
      {"Discounts", R"("value": 3)", {"Discount None", "Bonus 3 false"}},
      {"Discounts", R"("value": 3, "type": "ShopUpgrade")", {"Discount ShopUpgrade", "Bonus 3 false"}},
      {"StartBonus", R"("value": 3, "stat": "Money")", {"StartBonus", "Stat Money", "Bonus 3 false"}},
      {"ParticlesAura", "", {"ParticlesAura"}},
      {"DataHandler",
       R"("handlerType": "ModifyStat", "stat": "Speed", "value": 3, "duration": 4)",
       {"Hidden", "DataHandler", "HandlerType ModifyStat", "Stat Speed", "Bonus 3 false", "(Lifetime 4)"}},
      {"DataHandler",
       R"("handlerType": "Damage", "damageAmount": 3)",
       {"Hidden", "DataHandler", "HandlerType Damage", "Attack 3", "DamageType Physical"}},
      {"KnockAroundDamage",
       R"("damageAmount": 3)",
       {"KnockAroundDamage", "Attack 3", "DamageType Physical", "Markable<float, Lifetime> 0.5"}},
      {"KnockAroundDamage",
       R"("damageAmount": 3, "damageType": "Magical", "damagePeriod": 4)",
       {"KnockAroundDamage", "Attack 3", "DamageType Magical", "Markable<float, Lifetime> 4"}},
      {"OnDropCollected", R"("rowID": "0")", {"OnDropCollected", "RowId 0", "PickupType Undefined"}},
      {"OnDropCollected", R"("rowID": "0", "pickup": "Phone")", {"OnDropCollected", "RowId 0", "PickupType Phone"}},
      {"PerLevelBonus", R"("value": 3, "stat": "Speed")", {"Stat Speed", "PerLevel", "Bonus 3 false"}},
      {"CooldownReduceBonus", R"("value": 3, "percentage": true)", {"Bonus 3 true", "CooldownReduceBonus"}},
      {"HealOnEnemyDeath", R"("value": 3)", {"Bonus 3 false", "HealOnEnemyDeath"}},
      {"ReflectDamage", R"("value": 3)", {"ReflectDamage", "DamageType Physical", "Bonus 3 false"}},
      {"Evasion", R"("value": 3)", {"Evasion", "Bonus 3 false", "PseudoRandom 0 false", "DamageType 12"}},
      {"DistanceDamage", R"("value": 3, "maxDistance": 4)", {"DistanceDamage 4", "Bonus 3 true"}},
      {"Slow", R"("freezeTime": 3, "freezeMult": 4)", {"FreezeData 3 4"}},
      {"Fragility", R"("percent": 3)", {"Markable<float, Fragility> 3"}},
      {"OutcomeDamage", R"("value": 3)", {"Bonus 3 false", "OutcomeDamage"}},
      {"OutcomeDamage",
       R"("value": 3, "chance": 4)",
       {"Bonus 3 false", "OutcomeDamage", "Chance 4", "PseudoRandom 0 false"}},
      {"AddSkillToSummons", R"("rowID": "0")", {"AddSkillToSummons", "RowId 0"}},
      {"DamageOnDropCollection",
       R"("value": 3, "duration": 4)",
       {"DamageOnDropCollection", "Bonus 3 false", "Markable<float, Lifetime> 4"}},
      {"ShockWave",
       R"("effectLink": "flash")",
       {"ActiveSkill", "Radius inf", "Attack 0", "Untargeted", "Linear", "ShockWave flash 0.4 20 10 0.5 20",
        "Markable<Knockback, ShockWave> 20 -180 20"}},
      {"ShockWave",
       R"("effectLink": "flash", "width": 3, "spawnDiapason": 4, "spawnStep": 5, "effectTime": 6, "effectRadius": 7, "pushSpeed": 8)",
       {"ActiveSkill", "Radius inf", "Attack 0", "Untargeted", "Linear", "ShockWave flash 4 3 5 6 7",
        "Markable<Knockback, ShockWave> 8 -180 8"}},
      {"ShockWave",
       R"("effectLink": "flash", "damage": 3, "damageType": "Magical", "damagePeriod": 4, "pushSpeed": 5, "pushMaxSpeed": 6, "pushAcceleration": -7)",
       {"ActiveSkill", "Radius inf", "Attack 0", "Untargeted", "Linear", "ShockWave flash 0.4 20 10 0.5 20",
        "Markable<Attack, ShockWave> 3", "DamageType Magical", "Markable<float, ShockWave> 4",
        "Markable<Knockback, ShockWave> 5 -7 6"}},
      {"Charge",
       R"("duration": 3, "speed": 4, "damage": 5, "radius": 6)",
       {"ActiveSkill", "Attack 0", "Charge 3 4 5 1", "DamageType Physical", "Radius 6",
        "Markable<Knockback, Charge> 90 -240 3.40282e+38"}},
      {"Charge",
       R"("duration": 3, "speed": 4, "damage": 5, "radius": 6, "animMult": 7, "damageType": "Direct", "pushSpeed": 8)",
       {"ActiveSkill", "Attack 0", "Charge 3 4 5 7", "DamageType Direct", "Radius 6",
        "Markable<Knockback, Charge> 8 -240 3.40282e+38"}},
      {"Instant",
       R"("damage": 3)",
       {"ActiveSkill", "Attack 3", "DamageType Physical", "Instant 0 0 false", "Radius inf"}},
      {"Instant",
       R"("damage": 3, "damageType": "Magical", "maxDistance": 4, "minDistance": 5, "randomTarget": true, "attackRadius": 6, "type": "Aim")",
       {"ActiveSkill", "Attack 3", "DamageType Magical", "Instant 4 5 true", "Radius 6", "Aimed"}},
      {"Instant",
       R"("damage": 3, "type": "angle", "angle": 45)",
       {"ActiveSkill", "Attack 3", "DamageType Physical", "Instant 0 0 false", "Radius inf", "Linear",
        "FixedAngle 45"}},
      {"Instant",
       R"("damage": 3, "type": "random")",
       {"ActiveSkill", "Attack 3", "DamageType Physical", "Instant 0 0 false", "Radius inf", "Linear"}},
      {"Instant",
       R"("damage": 3, "type": "VELOCITY")",
       {"ActiveSkill", "Attack 3", "DamageType Physical", "Instant 0 0 false", "Radius inf", "Linear",
        "Marker<Velocity> ?"}},
      {"BurningGround",
       R"("damage": 3, "duration": 4, "tick": 5, "effect": "pool", "radius": 6)",
       {"BurningGroundData 3 4 5 pool", "Radius 6"}},
      {"Stun", R"("duration": 3)", {"StunData 3"}},
      {"EffectTrigger",
       R"("effect": "pool")",
       {"EffectLauncher p true true true 5 Event", "ActiveSkill", "Untargeted", "Attack 0"}},
      {"EffectTrigger",
       R"("effect": "flash", "damage": 3, "offset": [4, 5])",
       {"EffectLauncher f false false false 0 End", "ActiveSkill", "Untargeted", "Attack 3", "Offset 4 5"}},
      {"EffectTrigger",
       R"("effect": "flash", "damage": -1)",
       {"EffectLauncher f false false false 0 End", "ActiveSkill", "Untargeted"}},
      {"OnSkillActivation", R"("rowID": "0")", {"SkillActivationTrigger 1 0", "RowId 0"}},
      {"OnSkillActivation",
       R"("rowID": "0", "targetAmount": 3, "chance": 4)",
       {"SkillActivationTrigger 3 0", "RowId 0", "Chance 4", "PseudoRandom 0 false"}},
      {"QualityBonus", R"("value": 3, "quality": 4)", {"Bonus 3 false", "QualityBonus 4"}},
      {"KillEnemiesOnVictory", "", {"KillEnemiesOnVictory"}},
      {"OnKillCounter", R"("rowID": "0", "targetAmount": 3)", {"KillCounter 3 0", "RowId 0"}},
      {"InventoryNeighboursBooster",
       R"("value": 3, "stat": "Attack")",
       {"InventoryNeighboursBooster", "Bonus 3 true", "Marker<Attack> ?"}},
      {"InventoryNeighboursBooster",
       R"("value": 3, "percentage": false, "stat": "cooldown")",
       {"InventoryNeighboursBooster", "Bonus 3 false", "Marker<Cooldown> ?"}},
      {"ShieldOnDeath", R"("time": 3)", {"ShieldOnDeath 3"}},
      {"Ricochet", "", {"Ricochet 360"}},
      {"Ricochet", R"("angle": -90)", {"Ricochet 90"}},
  };
  std::string rows;
  for (size_t i = 0; i < std::size(cases); ++i)
    rows += fmt::format(R"({}{{ "name": "{}", "mechanic": "{}", "parameters": {{ {} }} }})", i == 0 ? "" : ",\n", i,
                        cases[i].mechanic, cases[i].parameters);
  Use({{"Effect",
        R"([{ "name": "flash", "address": "f", "groundHeight": 5 }, { "name": "pool", "address": "p", "simple": true, "loop": true, "ground": true, "groundHeight": 5, "triggerType": "Event" }])"},
       {"Unit", R"([{ "name": "bee" }])"},
       {"Skill", fmt::format("[{}]", rows)}});

  const Lines common = {"Owner",      "Skill",        "SortingOrder",       "Cost",
                        "TargetType", "Quality",      "SkillType",          "InProgressSkill",
                        "Disabled",   "DoesNotStack", "WaitingInteraction", "SkillAnimationInfo"};
  std::set<std::string_view> mechanics;
  Engine::LogCapture log;
  for (size_t i = 0; i < std::size(cases); ++i) {
    EXPECT_EQ(componentsOf(MakeSkill(std::to_string(i)), common), cases[i].components)
        << cases[i].mechanic << " " << cases[i].parameters;
    mechanics.insert(cases[i].mechanic);
  }
  EXPECT_EQ(mechanics.size(), Engine::enumMembers<Mechanic>.size() - 1) << "all but None have a case here";
  EXPECT_TRUE(log.lines.empty());
}

TEST_F(SmallFactoriesTest, SkillsComeWithChildren) {
  Use({{"Unit", R"([{ "name": "bee" }])"}, {"Skill", R"([
          { "name": "fan", "mechanic": "FixedAngle", "tags": "Aoe, Knockback",
            "parameters": { "damage": 1, "angle": 0, "number": 3, "radius": 4, "speed": 5, "acceleration": -6 } },
          { "name": "single", "mechanic": "FixedAngle", "tags": "Aoe, Knockback, Passive", "parameters": { "damage": 1, "angle": 0 } },
          { "name": "parent", "mechanic": "Stun", "subSkills": ["strong", "single"], "combineWith": ["shield"], "parameters": { "duration": 1 } },
          { "name": "strong", "platform": "Strong", "mechanic": "Stun", "parameters": { "duration": 1 } },
          { "name": "shield", "mechanic": "ShieldOnDeath", "cooldown": 9, "parameters": { "time": 2 } },
          { "name": "bees", "mechanic": "Summon", "parameters": { "radius": 1, "unit": "bee" } },
          { "name": "traitors", "mechanic": "Summon", "parameters": { "radius": 1, "unit": "bee", "targetType": 2 } },
          { "name": "wide", "mechanic": "Homing", "tags": "Aoe", "parameters": { "damage": 1 } },
          { "name": "nothing" }])"}});
  std::vector<std::string> outputs;
  for (const Entity child : ChildrenOf(MakeSkill("fan"))) outputs.push_back(describe(child));
  EXPECT_THAT(outputs,
              testing::ElementsAre("Bonus 2 false\nDuplicateProjectilesBonus 360 true\nSkillType None\nWorksOnParent\n",
                                   "SkillType None\nSplash 4 1\nWorksOnParent\n",
                                   "Knockback 5 -6 3.40282e+38\nSkillType None\nWorksOnParent\n"));
  EXPECT_TRUE(ChildrenOf(MakeSkill("single")).empty());

  const std::vector<Entity> children = ChildrenOf(MakeSkill("parent"));
  ASSERT_EQ(children.size(), 2) << "without the one for another device";
  EXPECT_TRUE(children[0].Has<WorksOnParent>());
  EXPECT_FALSE(children[1].Has<WorksOnParent>());
  EXPECT_FALSE(children[1].Has<Cooling>()) << "a shield is ready from the start";

  EXPECT_EQ(MakeSkill("bees").Get<TargetType>().value, TargetType::PLAYER) << "what the summoner is";
  EXPECT_EQ(MakeSkill("traitors").Get<TargetType>().value, TargetType::ENEMY);

  EXPECT_THROW(MakeSkill("wide"), Engine::Error);
  Engine::LogCapture log;
  MakeSkill("nothing");
  ASSERT_EQ(log.lines.size(), 1);
  EXPECT_EQ(log.lines[0].text, "There is no case for skill None in the switch");
}

}  // namespace
}  // namespace DataAccess
