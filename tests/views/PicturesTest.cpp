/*
 * Checks that the sprites and clips named by database rows can be loaded. The content database is
 * loaded first; rows of several tables are then turned into asset addresses, and each address is
 * tried through has. Expectations are used rather than assertions, so a missing picture is
 * reported by its name and the remaining rows are still looked at.
 */
#include <gtest/gtest.h>

#include "core/EnumExtensions.h"
#include "database/Database.h"
#include "engine/draw/Sprite.h"
#include "engine/loop/Loop.h"

namespace {

using Engine::Assets::list;

template <class T>
bool has(const std::string& address) {
  // A null result and a ContentError both count as absent; another kind of exception still ends
  // the test.
  try {
    return Engine::Assets::load<T>(address) != nullptr;
  } catch (const Engine::ContentError&) {
    return false;
  }
}

// A misspelled name would show as a thing that cannot be seen, long after start-up.
TEST(Pictures, ExistForAllThatRowsName) {
  const Engine::Loop loop{Engine::Loop::Pace::Driven};
  Database::Load("content/Database");
  Database::InitUnmanagedParameters();
  const auto expectClips = [](const std::string& address, std::initializer_list<const char*> names) {
    for (const char* name : names)
      EXPECT_TRUE(has<Engine::SpriteClip>(fmt::format("{}/{}", address, name))) << address << "/" << name;
  };

  Database::Unit::ForEachEntity([&](const Database::Unit& row) {
    expectClips("Transitions/" + Core::ToString<Global::UnitClass>(row.unitClass()),
                {"idle", "run", "attack", "recovery", "cast", "cast-recovery", "death"});
    const std::string avatar = Core::EnumExtensions::GetAvatarName(row.unitClass());
    EXPECT_TRUE(has<Engine::Sprite>("Icons/Avatars/" + avatar)) << avatar;
  });
  Database::Projectile::ForEachEntity([&](const Database::Projectile& row) {
    // A "channel" clip marks a ray, which must have "start" instead of "move". Without an address
    // the answer goes unused.
    const bool isRay = has<Engine::SpriteClip>("Projectiles/" + row.address().value_or("") + "/channel");
    if (row.address()) expectClips("Projectiles/" + *row.address(), {isRay ? "start" : "move"});
  });
  Database::Drop::ForEachEntity([&](const Database::Drop& row) {
    if (row.address()) expectClips("Pickups/" + *row.address(), {"idle"});
  });
  Database::Effect::ForEachEntity([&](const Database::Effect& row) {
    const std::string address = row.address().value_or("");
    // A simple effect's address is a clip name within the shared "Effects/Simple", not a place of
    // its own.
    if (row.simple()) {
      expectClips("Effects/Simple", {address.c_str()});
    } else {
      expectClips("Effects/" + address, {row.loop() ? "loop" : "run"});
    }
  });
  Database::Skill::ForEachEntity([&](const Database::Skill& row) {
    EXPECT_TRUE(!row.icon() || has<Engine::Sprite>("Icons/Skills/" + *row.icon())) << *row.icon();
  });
  for (const auto& [name, tag] : Engine::enumMembers<Global::SkillType>)
    EXPECT_TRUE(has<Engine::Sprite>(fmt::format("Icons/Tags/{}", Core::EnumExtensions::GetTagIconName(tag)))) << name;
}

}  // namespace
