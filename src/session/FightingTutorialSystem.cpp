#include "session/FightingTutorialSystem.h"

#include "worlds/WorldManager.h"

namespace Systems {

using Managers::WorldManager;

void FightingTutorialSystem::Init() {
  AWindowSystem::Init();
  _removed = Set->EntityRemoved.Subscribe([](Entity enemy) {
    if (enemy.IsAlive() && !enemy.Has<Disposing>()) enemy.Remove<Fighting>();
  });
  World& root = *WorldManager::GetWorld(Worlds::ROOT);
  _profile = root.SubscribeWorldComponentChanged<Profile>(
      [this](World&, const Profile&, const Profile& profile) { Follow(profile); });
  Follow(root.Get<Profile>());
}

void FightingTutorialSystem::Follow(const Profile& profile) {
  SetEnabled(profile.lastClosedTutorial < static_cast<int32_t>(TutorialKind::Fighting));
  if (IsEnabled()) return;
  for (const Entity enemy : copyOf(Set->GetEntities())) enemy.Remove<Fighting>();
}

void FightingTutorialSystem::Update(float, Entity enemy) {
  const bool isInside = IsInside(enemy.Get<Position>().value);
  if (isInside == enemy.Has<Fighting>()) return;
  isInside ? enemy.Set<Fighting>() : enemy.Remove<Fighting>();
}

}  // namespace Systems
