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

void FightingTutorialSystem::Update(float, Entity unit) {
  const bool isFighting = unit.Get<TargetType>().MatchTeam(TargetType::ENEMY) && IsInside(unit.Get<Position>().value);
  if (isFighting == unit.Has<Fighting>()) return;
  isFighting ? unit.Set<Fighting>() : unit.Remove<Fighting>();
}

}  // namespace Systems
