#pragma once
// What only rows are: mechanics, achievements. Numbers of members are kept for good, since saves and content hold them.

#include "core/Global.h"

// clang-format off
namespace Global {

ENUM(AchievementType, None = 0, KillUnitClass = 1, ReachSkillLevel = 2, WinLevel = 3, ReachTagCombination = 4,
     WinWithTagCombination = 5, UnlockSkill = 6, UnlockAllSkills = 100, UnlockAllQuibs = 101, UnlockAllLevels = 102,
     SurvivalTime = 200, WinWithoutDropCollected = 201, FreeSkillsStars = 202, WinWithoutDamaged = 203,
     WinWithOnlySummons = 204, AllUpgrades = 205, TutorialComplete = 206, CreepyGoose = 207, DieWithBoss = 208,
     Demake = 209, Sub = 210, GetAllAchievements = 1000)
ENUM(UpgradesSections, Surviving, Strategy, Lethality)

namespace Skills {

ENUM(UnlockMechanic, TagSkillsCount = 1)
ENUM(Mechanic, None, Homing, Boomerang, Linear, FixedAngle, Splash, Knockback, DamageBonus, StatBonus, MeleeAoe,
     MaxHitBonus, Duplicator, Savings, ChainDeath, CompleteFreeze, FireBurns, Summon, Meteorite, Deflektor,
     StatBonusTriggered, PerHitBonus, PerSkillLevelBonus, Burst, PerSessionBonus, ShopSlotsBonus, LowHpBoost,
     PickupsBoostBonus, Discounts, StartBonus, ParticlesAura, DataHandler, KnockAroundDamage, OnDropCollected,
     PerLevelBonus, CooldownReduceBonus, HealOnEnemyDeath, ReflectDamage, Evasion, DistanceDamage, Slow, Fragility,
     OutcomeDamage, AddSkillToSummons, DamageOnDropCollection, ShockWave, Charge, Instant, BurningGround, Stun,
     EffectTrigger, OnSkillActivation, QualityBonus, KillEnemiesOnVictory, OnKillCounter, InventoryNeighboursBooster,
     ShieldOnDeath, Ricochet)

}  // namespace Skills

}  // namespace Global
// clang-format on
