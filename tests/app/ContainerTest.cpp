#include <gtest/gtest.h>

#include "assets/ContainerManager.h"
#include "assets/SkillBackgroundSpriteSet.h"
#include "engine/loop/Loop.h"

namespace DataAccess::AssetContainers {
namespace {

TEST(ContainerManager, LoadsTheStarterContentOnce) {
  Engine::Loop loop(Engine::Loop::Pace::Driven);
  std::vector<bool> told;
  ContainerManager& containers = ContainerManager::Instance();
  containers.Release();  // another test may have loaded everything
  const auto heard = containers.Finished.Subscribe([&](bool success) { told.push_back(success); });
  const auto loading = containers.Load(), again = containers.Load();
  while (!loading.IsDone()) loop.Step();
  loading.GetResult();
  EXPECT_TRUE(again.IsDone());
  EXPECT_EQ(told, std::vector<bool>{true});

  EXPECT_EQ(&ContainerManager::Templates().EnemyTemplate(), ContainerManager::Templates().TryGetValue("Enemy"));
  EXPECT_EQ(ContainerManager::Templates().TryGetValue("Nobody"), nullptr);
  EXPECT_EQ(&ContainerManager::ProjectileSettings("nothing"), &ContainerManager::ProjectileSettings("Default"));
  EXPECT_TRUE(
      ContainerManager::GetAnimationsContainer(AnimationContainerGroup::UnitTransitions, "Zombie").TryGetValue("run"));
  EXPECT_THROW(ContainerManager::GetAnimationsContainer(AnimationContainerGroup::UnitTransitions, "Nobody"),
               Engine::ArgumentError);
  EXPECT_TRUE(ContainerManager::Shadows().TryGetValue("M"));

  using Utils::SkillBackgroundSpriteSet;
  constexpr auto kind = SkillBackgroundSpriteSet::Kind::CardHolders;
  const SkillBackgroundSpriteSet set(kind, 3);
  EXPECT_EQ(set.states.highlighted, ContainerManager::Icons().TryGetValue("CardHolders", "b-card-holder-hover"));
  EXPECT_TRUE(set.states.highlighted && SkillBackgroundSpriteSet::GetLockedSprite(kind, 6));
  EXPECT_THROW(SkillBackgroundSpriteSet::GetLockedSprite(kind, 3), Engine::ArgumentError);
  containers.Release();
}

}  // namespace
}  // namespace DataAccess::AssetContainers
