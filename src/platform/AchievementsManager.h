#pragma once
// Watches the player and decides when an achievement is earned. It then stands in the profile for good, whatever waits
// for it (levels, creatures, upgrades) opens, and the platform hears of it. Kills count over all runs; everything else
// has to happen within one.

#include "data/Messages.h"
#include "data/Persistence.h"
#include "database/Tables.h"
#include "ecs/EntityContainers.h"
#include "engine/FunctionRef.h"
#include "platform/Achievements.h"

namespace Platforms {

using Norvec::Entity;
using Norvec::World;

// A component of the game world: what the run has done that rules out some achievements. It is saved with the run, so
// that leaving and coming back doesn't clear it.
struct RunStains {
  SAVED(Map)
  bool hasPickedUp = false, hasBeenHurt = false;
  bool hasOtherSkills = false;  // than those that summon
};

class AchievementsManager {
 public:
  // To be made when the root world and the input world stand, and to go before them.
  explicit AchievementsManager(Platforms::Achievements& platform);
  AchievementsManager(const AchievementsManager&) = delete;
  AchievementsManager& operator=(const AchievementsManager&) = delete;

 private:
  using Row = Database::Achievement;
  using Rows = std::vector<Row*>;
  using Type = Global::AchievementType;
  using Profile = Data::Components::Profile;

  void Register();
  void Reconcile(const Platforms::Achievements::States& platform);
  void Earn(
      Type type, Engine::FunctionRef<bool(Row&)> isReached = [](Row&) { return true; });
  void SetAchievement(Row& row);
  void EarnCollections();

  void Watch(World& game);
  void CountKill(Entity enemy);
  void OnProfileChanged();
  void OnSkillAdded(Entity card, const Data::Components::Skill& skill);
  void OnEnded(World& game, bool isWon);
  bool HasCombination(Row& row) const;
  bool HasAllUpgrades() const;
  bool IsEarned(Row* row) const { return _profile.achievements.Get(row->GetId()); }

  Platforms::Achievements& _platform;
  Profile& _profile;
  std::map<Type, Rows> _pending;              // still to be earned, in the order of their table
  Rows _ofCreatures;                          // for which creatures wait
  Rows _counted;                              // that make up the last one
  std::vector<Database::Upgrade*> _upgrades;  // the highest level of each
  int _pointsOfAllRewards = 0;
  bool _isCounting = false;  // a kill, of which only the table of kills changes
  std::unique_ptr<Norvec::EntitySet> _dyingEnemies, _dyingPlayer;
  std::vector<Norvec::Subscription> _ofProgram, _ofRun;
};

}  // namespace Platforms
