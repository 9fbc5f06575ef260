#pragma once
// What rows tell about levels: their waves, and how far somebody has come.

#include <functional>

#include "core/ListMap.h"
#include "database/Tables.h"

namespace Database {

using EarnedAchievements = Core::ListMap<RowId, bool>;  // as the profile has them

// The waves of a level in the order of their table. A level without one raises an ArgumentError.
void ForEachRuleset(const Level& level, const std::function<void(IEnemyPack&)>& action);
IEnemyPack* GetRuleSetForLevel(const Level& level, RowId id);
// The last wave of that unit, disabled ones included; null when there is none.
IEnemyPack* TryGetPackForUnit(const Level& level, RowId unitId);

bool IsEndless(const Level& level);
bool IsLast(std::string_view levelName);  // with the boss who rises again, and with scenes of its own
// Whom players are told to expect: the unit of the last wave that has to be beaten. Null where there is none.
const Unit* GetBoss(const Level& level);
// The key of what is fought there at last, which may be several bosses together. None: it has no name of its own.
std::optional<std::string> GetBossName(const Level& level);
std::string GetLastUnlockedLevel(const EarnedAchievements& earned);
int GetOverallLevelCount();  // without the endless one

}  // namespace Database
