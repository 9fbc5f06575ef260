/*
 * Puts passive cards into play and checks the numbers they move on the player, the shop, attacks
 * and summons. Start begins the session and Give turns part of a card's row into an entity; start
 * bonuses are given before Start, because they are paid out when it runs. Setting Stashed or
 * Disposing takes a card out of play, and the same numbers are read again to see what goes and
 * what stays. Many expectations build on cards given earlier in the same test, so the order of the
 * steps matters.
 */
#include "PassivesFixture.h"

namespace Systems {
namespace {

using StandingBonusTest = PassivesTest;

TEST_F(StandingBonusTest, LastsWhileTheCardIsInPlay) {
  Start();
  const auto armor = [&] { return player.Get<Armor>().value.Get(); };
  // Packs both figures into one number: 60 of 120 reads as 60 + 0.12 = 60.12, so a wrong current
  // and a wrong max both show.
  const auto health = [&] { return player.Get<Health>().current + player.Get<Health>().max / 1000; };
  const auto drops = [&] { return player.Get<PlayerComponent>().dropChanceMultiplier.Get(); };
  const auto points = [&] { return static_cast<float>(GetShop().pointsPerLevel); };
  const auto experience = [&] { return player.Get<ExperienceReceiver>().mult.Get(); };
  const auto speed = [&] { return player.Get<PlayerComponent>().speed.Get(); };
  const auto upgrade = [&] { return static_cast<float>(GetShop().upgradeCost); };
  const auto slots = [&] { return static_cast<float>(GetShop().slots); };
  const std::string always = R"("mechanic": "StatBonus", "parameters": {"stat": )",
                    each = R"("tags": "Fire, Random", "triggertags": "Fire", "mechanic": "StatBonusTriggered",
                              "parameters": {"stat": )";
  // The starting values can be read back from the rows: armor 10 with 25% is 12.5, speed 40 with
  // 10% is 44, and 4 points per level with 50% are 6. Fractions of points are dropped, so 2.7 on
  // top of 4 also ends at 6.
  const struct {
    std::string row;
    std::function<float()> number;
    float with;
  } cases[] = {
      {always + R"("Armor", "value": 25, "percentage": true})", armor, 12.5f},
      {always + R"("Health", "value": 20, "percentage": false})", health, 60.12f},  // still the same share of it
      {always + R"("DropChance", "value": 10, "percentage": true})", drops, 1.1f},
      {always + R"("Money", "value": 2.7, "percentage": false})", points, 6},
      {always + R"("Money", "value": 50, "percentage": true})", points, 6},
      {always + R"("Experience", "value": 5, "percentage": true})", experience, 1.05f},
      {always + R"("Speed", "value": 10, "percentage": true})", speed, 44},
      // Two others with the tag are in play.
      {each + R"("Armor", "perSkill": 2})", armor, 16},
      {each + R"("Armor", "perSkill": 10, "percentage": true})", armor, 13},
      {each + R"("Health", "perSkill": 10})", health, 65.13f},
      {each + R"("Money", "perSkill": 0.5})", points, 5},
      {each + R"("Experience", "perSkill": 0.5})", experience, 2},
      {R"("mechanic": "Discounts", "parameters": {"type": "ShopUpgrade", "value": 2.5})", upgrade, 8},
      {R"("mechanic": "Discounts", "parameters": {"type": "ShopUpgrade", "value": 20, "percentage": true})", upgrade,
       8},
      {R"("isHidden": true, "mechanic": "ShopSlotsBonus", "parameters": {"value": 1})", slots, 6},
  };
  // Both match the trigger tag of the rows built on "each". Such a card has the tag itself and
  // counts too, so three matches at 2 armor make 10 + 6 = 16.
  for (int i = 0; i < 2; ++i) Give(R"("tags": "Fire", "mechanic": "CompleteFreeze")");
  for (const auto& [row, number, with] : cases) {
    SCOPED_TRACE(row);
    // Read anew for each row, before its card comes. Stashing only suspends a bonus, while
    // disposing ends it, so the next row starts from the same numbers.
    const float without = number();
    const Entity card = Give(row);
    EXPECT_FLOAT_EQ(number(), with);
    card.Set<Stashed>();
    EXPECT_FLOAT_EQ(number(), without);
    card.Remove<Stashed>();
    EXPECT_FLOAT_EQ(number(), with);
    card.Set<Disposing>();
    EXPECT_FLOAT_EQ(number(), without);
  }
}

TEST_F(StandingBonusTest, CountsMatchingSkillsAnew) {
  Start();
  Give(
      R"("triggertags": "Fire, Random", "mechanic": "StatBonusTriggered", "parameters": {"stat": "Armor", "perSkill": 2})");
  // The card has trigger tags but no tags of its own, so it does not count itself and armor is
  // still the bare 10.
  EXPECT_EQ(player.Get<Armor>().value, 10);
  // A match needs both trigger tags. Fire alone adds nothing, while an additional Ice does no
  // harm: two matches give 10 + 2 * 2 = 14, and one gives 12.
  Give(R"("tags": "Fire", "mechanic": "CompleteFreeze")");
  EXPECT_EQ(player.Get<Armor>().value, 10);
  const Entity match = Give(R"("tags": "Fire, Random, Ice", "mechanic": "CompleteFreeze")");
  Give(R"("tags": "Fire, Random", "mechanic": "CompleteFreeze")");
  EXPECT_EQ(player.Get<Armor>().value, 14);
  match.Set<Disposing>();
  EXPECT_EQ(player.Get<Armor>().value, 12);
}

TEST_F(StandingBonusTest, StrengthensSummonsInPlaceOfTheirOwner) {
  Start();
  const Entity hive = Give(R"("mechanic": "CompleteFreeze")");
  const auto summon = [&] {
    const Entity bee = world->CreateEntity();
    bee.Set(RVOAgent{20});
    bee.Set(CreatedBy{hive});
    return bee;
  };
  // One bee is there before the bonuses and one comes after them, and both must reach 20 + 5 + 5 =
  // 30. With one card gone it is 25, for the old bees and for a new one.
  const Entity early = summon();
  const std::string row = R"("triggertags": "Summon", "mechanic": "StatBonus",
                             "parameters": {"stat": "Speed", "value": 5, "percentage": false})";
  const Entity one = Give(row);
  Give(row);
  const Entity late = summon();
  for (const Entity bee : {early, late}) EXPECT_EQ(bee.Get<RVOAgent>().speed, 30);
  one.Set<Disposing>();
  for (const Entity bee : {early, late, summon()}) EXPECT_EQ(bee.Get<RVOAgent>().speed, 25);
  EXPECT_EQ(player.Get<PlayerComponent>().speed, 40);
}

TEST_F(StandingBonusTest, GrowsForGoodWithNewSkills) {
  Start();
  // The first level of a card does not count: levels 1, 2 and 3 add 0, 5 and 10 armor, so 10 goes
  // to 10, 15 and 25. With "fromLevel" 3 the money card gets a single 0.5, from the last of them.
  const Entity armor = Give(R"("mechanic": "PerSkillLevelBonus", "parameters": {"stat": "Armor", "value": 5})");
  Give(R"("mechanic": "PerSkillLevelBonus", "parameters": {"stat": "Money", "value": 0.5, "fromLevel": 3})");
  const struct {
    int level;
    float armor;
  } cases[] = {{1, 10}, {2, 15}, {3, 25}};
  for (const auto& [level, expected] : cases) {
    Give(R"("mechanic": "CompleteFreeze")", level);
    EXPECT_EQ(player.Get<Armor>().value, expected);
  }
  EXPECT_EQ(GetShop().pointsPerLevel, 4);  // 4.5
  // What has been gained outlives the card, and only further growth stops: another card of level 3
  // leaves armor at 25.
  armor.Set<Disposing>();
  Give(R"("mechanic": "CompleteFreeze")", 3);
  EXPECT_EQ(player.Get<Armor>().value, 25);
  // Level 2 is worth one step of 20%, taken from the 25 reached so far: 25 * 1.2 = 30.
  Give(R"("mechanic": "PerSkillLevelBonus", "parameters": {"stat": "Armor", "value": 20, "percentage": true})", 2);
  EXPECT_EQ(player.Get<Armor>().value, 30);  // it counts itself
}

TEST_F(StandingBonusTest, HelpsInNeed) {
  Start();
  const auto hurt = [&](float health) {
    // The value is written first and announced second, so that whatever follows health finds the
    // new one.
    player.Get<Health>().current.Set(health);
    player.NotifyChanged<Health>();
  };
  const std::string low = R"("mechanic": "LowHpBoost", "parameters": {"threshold": 0.3, "value": 20, "stat": )";
  const Entity armor = Give(low + R"("Armor"})"), strength = Give(low + R"("Damage", "percentage": true})");
  Give(low + R"("IncomeDamage", "percentage": true})");
  const Entity attack = Give(R"("mechanic": "Linear", "parameters": {"damage": 10})");
  const auto state = [&] {
    return fmt::format("{} {} {}", player.Get<Armor>().value.Get(), player.Get<IncomeDamageModifier>().percent.Get(),
                       attack.Get<Attack>().damage.Get());
  };
  // Max is 100, so a threshold of 0.3 is met at exactly 30. Going on to 25 must not add the bonus
  // twice, 31 must take it back, and 12 leaves the player in need for the checks below.
  for (const float health : {31, 30, 25, 31, 12}) {
    hurt(health);
    EXPECT_EQ(state(), health > 30 ? "10 0 10" : "30 -20 12") << health;
  }
  // An attack that arrives while health is low gets the bonus as well: 20 * 1.2 = 24.
  EXPECT_EQ(Give(R"("mechanic": "Linear", "parameters": {"damage": 20})").Get<Attack>().damage, 24);
  armor.Set<Stashed>();
  strength.Set<Disposing>();
  EXPECT_EQ(state(), "10 -20 10");
  // The armor card works again after its return, but the disposed damage card stays gone, so
  // damage keeps to 10 at low health.
  armor.Remove<Stashed>();
  hurt(10);
  EXPECT_EQ(state(), "30 -20 10");
}

TEST_F(StandingBonusTest, RewardsLevels) {
  Start();
  const std::string level = R"("mechanic": "PerLevelBonus", "parameters": {"stat": )";
  for (const char* bonus : {R"("MaxHealth", "value": 10, "percentage": true})", R"("MaxHealth", "value": 20})",
                            R"("Speed", "value": -90})", R"("Money", "value": 15, "percentage": true})"})
    Give(level + bonus);
  // One message applies each bonus once, even from 1 to 3. Max becomes (100 + 20) * 1.1 = 132, the
  // flat part first although the percentage was given first; current keeps its share of one half.
  // Speed stops at 0 instead of 40 - 90.
  world->Publish(NewLevelMessage{player, 1, 3});
  EXPECT_FLOAT_EQ(player.Get<Health>().max, 132);
  EXPECT_FLOAT_EQ(player.Get<Health>().current, 66);
  EXPECT_EQ(player.Get<PlayerComponent>().speed, 0);
  EXPECT_EQ(GetShop().points, 8);  // 8.05
  // This is more than is missing, so current has to stop at max.
  Give(level + R"("Health", "value": 100})");
  world->Publish(NewLevelMessage{player, 3, 4});
  EXPECT_FLOAT_EQ(player.Get<Health>().current, player.Get<Health>().max);
}

TEST_F(StandingBonusTest, MakesBeginningAndEndRicher) {
  const std::string start = R"("mechanic": "StartBonus", "parameters": {"stat": )",
                    end = R"("mechanic": "PerSessionBonus", "parameters": {"stat": )";
  const Entity half = Give(start + R"("Money", "value": 50, "percentage": true})");
  // The flat 2 goes in before the percentage, whatever the order of giving: 7 + 2 = 9, then 9 *
  // 1.5 = 13.5, cut to 13.
  Give(start + R"("Money", "value": 2})");
  Give(start + R"("Experience", "value": 10, "percentage": true})");
  Start();
  EXPECT_EQ(GetShop().points, 13);  // 9, and half of that
  EXPECT_EQ(player.Get<ExperienceReceiver>().accumulated, 5);
  EXPECT_TRUE(half.IsEnabled<Disposing>());

  Give(end + R"("Money", "value": 10, "percentage": true})");
  Give(end + R"("Money", "value": 5})");
  Give(end + R"("Experience", "value": 50, "percentage": true})");
  // The bonuses for the end of a session are paid after a loss too.
  world->Publish(LossMessage{});
  EXPECT_EQ(world->Get<GameStatistics>().coins, 225);
  EXPECT_EQ(root.GetWorld()->Get<Profile>().coins, 25);
  EXPECT_FLOAT_EQ(player.Get<PlayerComponent>().metaExperienceMult, 1.5f);
}

TEST_F(StandingBonusTest, PricesCardsByLevel) {
  Start();
  const Entity card = Give(R"("mechanic": "Savings", "parameters": {"value": 8})", 2);
  EXPECT_EQ(card.Get<Cost>().value, 6);
  card.Set<Stashed>();
  // Activation reprices only a card in play: stashed it stays at 6, and the same message after its
  // return makes it 8.
  world->Publish(ActivateMessage{1, 0});
  EXPECT_EQ(card.Get<Cost>().value, 6);
  card.Remove<Stashed>();
  world->Publish(ActivateMessage{1, 0});
  EXPECT_EQ(card.Get<Cost>().value, 8);
}

}  // namespace
}  // namespace Systems
