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
std::string GetLastUnlockedLevel(const EarnedAchievements& earned);
int GetOverallLevelCount();  // without the endless one

}  // namespace Database
