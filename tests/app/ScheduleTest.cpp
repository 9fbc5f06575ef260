#include "app/GameSchedule.h"

#include <gtest/gtest.h>

#include "Program.h"
#include "engine/TypeName.h"

namespace App {
namespace {

struct Order {
  std::string_view before, after, reason;
};
constexpr Order ORDERS[] = {
    {"SavePositionSystem", "ApplyVelocitySystem", "views are drawn between two steps"},
    {"FillAttacksSystem", "SkillExecutionSystem", "skills have filled their own attacks already"},
    {"ApplyProcessedSystem", "SpawnSystem", "passive skills change only what was fired in this step"},
    {"TargetResetSystem", "DisposeSystem", "nobody aims at who has left"},
    {"DeathStatisticsSystem", "DisposeSystem", "the dead are counted while they can be read"},
    {"DisposeSystem", "RemoveComponentSystem", "disposal still sees what this step has unpacked"},
    {"RvoOpenSystem", "RVOSystem", "the crowd's results are in before anybody joins or leaves"},
    {"RVOSystem", "RvoCloseSystem", "the crowd plans with all who are there"},
    {"NativeAuraDamageSystem", "DisableComponentSystem", "damage of this step is still taken in"},
};

// "Systems::RemoveComponentSystem<Data::Components::WallHit, …>" is RemoveComponentSystem.
std::string nameOf(const Norvec::ISystem& system) {
  const std::string name = Engine::readableName(typeid(system));
  const std::string plain = name.substr(0, name.find('<'));
  return plain.substr(plain.rfind(':') + 1);
}

TEST(Schedule, KeepsTheOrdersThatRulesLeanOn) {
  Program program;
  program.Begin("1");
  std::vector<std::string> names;
  for (const auto& system : GameSchedule::everyStep(program.GetGame())) names.push_back(nameOf(*system));
  for (const Order& order : ORDERS) {
    const auto before = std::ranges::find(names, order.before), after = std::ranges::find(names, order.after);
    EXPECT_TRUE(before < after && after != names.end())
        << order.before << " before " << order.after << ": " << order.reason;
  }
}

}  // namespace
}  // namespace App
