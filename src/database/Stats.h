#pragma once
// The stats that each mechanic can change, in the order of their turns. Its system takes only skills for one of these,
// and content that names another is told so.

#include <array>

#include "core/Global.h"

namespace Database {

using Global::Stat;

inline constexpr std::array STATS_OF_BONUS{Stat::Armor, Stat::Health,     Stat::DropChance,
                                           Stat::Money, Stat::Experience, Stat::Speed};
inline constexpr std::array STATS_BY_SKILLS{Stat::Money, Stat::Health, Stat::Armor, Stat::DropChance, Stat::Experience};
inline constexpr std::array STATS_BY_SKILL_LEVELS{Stat::Armor, Stat::Health, Stat::DropChance, Stat::Money,
                                                  Stat::Experience};
inline constexpr std::array STATS_BY_LEVELS{Stat::Money, Stat::Health, Stat::MaxHealth, Stat::Speed};
inline constexpr std::array STATS_IN_NEED{Stat::IncomeDamage, Stat::Armor, Stat::DropChance, Stat::Experience,
                                          Stat::Money,        Stat::Speed, Stat::Damage};
inline constexpr std::array STATS_AT_START{Stat::Money, Stat::Experience};
inline constexpr std::array STATS_AT_END{Stat::Experience, Stat::Money};
inline constexpr std::array STATS_OF_AURAS{Stat::Speed, Stat::AttackSpeed};

}  // namespace Database
