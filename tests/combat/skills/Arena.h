#pragma once
// A field where skills of the real content fire: units without views, whose attacks begin and land when a test says so.

#include <gtest/gtest.h>

#include "../../movement/Field.h"
#include "assets/EntityFacade.h"
#include "combat/skills/SkillSystems.h"
#include "data/Cloners.h"
#include "database/Database.h"
#include "worlds/InteractionManager.h"

namespace Systems {

using namespace Data::Messages;

struct ArenaTest : testing::Test {
  static void SetUpTestSuite() {
    Database::Load("content/Database");
    Database::InitUnmanagedParameters();
  }
  ArenaTest() {
    world.Set(RND{});
    world.Set(LevelInfo{"1", "3"});
    player.SetDisabled<Busy>();
  }

  // A skill that has cooled down.
  Entity Give(Entity owner, std::string_view name) {
    const Entity skill = DataAccess::EntityFacade::GetSkill(world, name, 1, owner, 0);
    skill.Remove<Cooling>();
    return skill;
  }
  template <class S>
  void Run(float seconds = 0.02f) {
    static_assert(std::derived_from<S, ISystem>);
    Norvec::Make<S>(world)->Run(seconds);
  }
  // The entities that have all these components, in the order in which they were made.
  template <class... T>
  std::vector<Entity> All() {
    std::vector<Entity> found;
    world.GetEntities().With<T...>().ForEach([&](Entity entity) { found.push_back(entity); });
    return found;
  }
  template <class... T>
  Entity The() {
    const auto found = All<T...>();
    EXPECT_EQ(found.size(), 1u);
    return found.empty() ? Entity() : found[0];
  }

  Field field;
  World& world = field.world;
  Managers::InteractionManager interactions{world};
  Entity player = field.AddPlayer({0, 0});
};

}  // namespace Systems
