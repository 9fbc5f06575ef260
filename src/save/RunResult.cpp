#include "save/RunResult.h"

#include "data/Markers.h"
#include "database/Levels.h"
#include "save/ProfileManager.h"
#include "worlds/WorldManager.h"

namespace Save {

using namespace Data::Components;

namespace {

float pointsOf(const GameStatistics& statistics, const Database::Level& level) {
  float points = 0;
  for (const auto& [id, count] : statistics.killCountsByClass)
    if (const auto* unit = Database::Unit::GetEntity(id)) points += worthOf(*unit, level) * static_cast<float>(count);
  return points;
}

float bonusOf(Norvec::World& run) {
  const auto players = run.GetEntities().With<PlayerComponent>().AsSet();
  return players->Count() > 0 ? players->GetEntities()[0].Get<PlayerComponent>().metaExperienceMult.Get() : 1;
}

}  // namespace

float worthOf(const Database::Unit& beaten, const Database::Level& level) {
  const auto* pack = Database::TryGetPackForUnit(level, beaten.GetId());
  return pack ? pack->metaExperience().Get() : std::nearbyint(static_cast<float>(beaten.experience()));
}

RunResult book(Norvec::World& run, bool isWon) {
  const auto& statistics = run.Get<GameStatistics>();
  const auto& level = Database::Level::Require(run.Get<LevelInfo>().levelName);
  Profile& profile = getProfile();
  RunResult result{.level = level.name(),
                   .isWon = isWon,
                   .isEndless = Database::IsEndless(level),
                   .score = static_cast<int>(std::floor(pointsOf(statistics, level) * bonusOf(run))),
                   .coins = statistics.coins,
                   .seconds = static_cast<int>(run.Get<TimeComponent>().time)};
  if (result.isEndless) result.isWon = result.score > profile.survivalPoints;
  if (result.isEndless && result.isWon) {
    profile.survivalPoints = result.score;
    profile.survivalPointsSynchronized = false;
  }
  profile.rewardsPoints.Add(result.score);
  grantRewards(profile);
  Managers::WorldManager::Get<ProfileManager>(Global::Worlds::ROOT).ForgetRun();
  trySave(profile);
  result.points = profile.rewardsPoints;
  result.allCoins = profile.coins;
  return result;
}

}  // namespace Save
