#include <gtest/gtest.h>

#include "data/Spawning.h"
#include "database/Database.h"
#include "session/SessionEnd.h"

namespace Systems {
namespace {

// Two waves have brought three bosses. As they fall, what is left of them shrinks, also for who comes back to a run in
// which one of them is no longer there.
TEST(SessionEndTest, BossesShareTheirHealth) {
  Database::Load("content/Database");
  Database::InitUnmanagedParameters();
  World world;
  std::vector<Entity> bosses;
  float whole = 0;
  for (const auto& [name, count] : {std::pair("Mower", 1), std::pair("BroodMother", 2)}) {
    const auto& row = Database::Unit::Require(name);
    const Entity wave = world.CreateEntity();
    wave.Set(RuleSet{.units = {row.GetId()}, .unitsCount = count});
    wave.Set(RuleSetState{.spawned = count});
    wave.Set<WinCondition>();
    wave.Set<Disabled>();
    for (int i = 0; i < count; ++i) {
      const Entity boss = bosses.emplace_back(world.CreateEntity());
      boss.Set(row.GetId());
      boss.Set(UnitClass::Zombie);
      boss.Set(Health{row.health(), row.health()});
      boss.Set<WinCondition>();
      whole += row.health();
    }
  }
  EXPECT_FLOAT_EQ(healthOfLastBosses(world), 1);
  bosses[1].Get<Health>().current.Set(0);
  const float left = healthOfLastBosses(world);
  EXPECT_FLOAT_EQ(left, 1 - bosses[1].Get<Health>().max / whole);
  bosses[1].Dispose();
  EXPECT_FLOAT_EQ(healthOfLastBosses(world), left);

  // The last boss of all rises again, and stronger.
  bosses[2].Dispose();
  bosses[0].Get<Health>() = {9000, 4500};
  EXPECT_FLOAT_EQ(healthOfLastBosses(world), 4500 / (9000 + whole - Database::Unit::Require("Mower").health()));
}

}  // namespace
}  // namespace Systems
