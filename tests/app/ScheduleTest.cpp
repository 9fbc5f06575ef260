#include "app/GameSchedule.h"

#include <gtest/gtest.h>

#include "Program.h"
#include "engine/TypeName.h"

namespace App {
namespace {

// All systems that a run will have, in the order in which they work. A dash stands before those still to be written:
// whoever adds one to the schedule takes its dash away here.
// clang-format off
constexpr std::string_view REACTIVE[] = {
    "-MoneyTriggeredBonusSystem", "-HealthTriggeredBonusSystem", "-ArmorTriggeredBonusSystem",
    "-DropChanceTriggeredBonusSystem", "-ExperienceTriggeredBonusSystem", "-ArmorGrowSkillLevelSystem",
    "-HealthGrowSkillLevelSystem", "-DropChanceSkillLevelSystem", "-MoneyGrowSkillLevelSystem",
    "-ExperienceSkillLevelSystem", "-ExperienceBonusSystem", "-MoneyBonusSystem", "-LowHealthDefenceSystem",
    "-LowHealthArmorSystem", "-LowHealthDropChanceSystem", "-LowHealthExperienceSystem", "-LowHealthMoneySystem",
    "-LowHealthMoveSpeedSystem", "-LowHealthDamageSystem", "-HealPickupBoostSystem", "-CoinsPickupBoostSystem",
    "-SpeedPickupBoostSystem", "-ShieldPickupBoostSystem", "-ExplosionPickupBoostSystem", "-PickupSkillsBonusSystem",
    "-StartMoneyBonusSystem", "-StartExperienceBonusSystem", "-MoneyOnLevelUpBonusSystem",
    "-HealthOnLevelUpBonusSystem", "-MaxHealthOnLevelUpBonusSystem", "-SpeedOnLevelUpBonusSystem", "-TagCountSystem",
    "-UnlockContainerSyncSystem", "-UnlockSkillCreatorSystem", "-ProjectileCollisionDamageIncreaseSystem",
    "-SkillCostSystem", "-SlotsBonusSystem", "-ShopUpgradeDiscountSystem", "-HealOnEnemyDeathBonusSkillSystem",
    "-AddSkillToSummonSystem", "-OnDropCollectionDamageBonusSkillSystem", "-QualityBonusSkillSystem",
    "-KillEnemiesOnVictorySkillSystem", "-CooldownBonusSkillSystem", "-AttackBonusSkillSystem"};
constexpr std::string_view EVERY_FRAME[] = {
    "OutOfViewSystem", "AnimationSystem", "ApplyPositionStraightSystem", "ApplyPositionLerpSystem", "-DrawRaySystem",
    "-GradientShaderSystem", "-UnderCursorSystem", "HUDAnimationSystem", "DrawHPBarSystem"};
constexpr std::string_view EVERY_STEP[] = {
    "AnimationSetSystem", "SimpleAnimationSystem", "NoRenderAnimationSystem", "FightingTutorialSystem",
    "-OutOfViewMarkerSystem", "-MarkerManageSystem", "-DrawMarkerSystem", "-DrawStatusIconSystem", "HPBarSystem",
    "SavePositionSystem", "CooldownSystem", "LifetimeSystem", "ProjectileCollisionResetSystem",
    "-InstantSkillSystem", "-LaunchProjectileSystem", "-TraceParticlesSystem", "-ChainSystem",
    "-PreparePayloadSystem", "-EffectPreparationSystem", "-RayPreparationSystem", "-OutOfRangeUnitSystem",
    "-OutOfRangeSkillSystem", "NpcLineOfSightInputSystem", "-SkillExecutionSystem", "-OnDropCollectedSkillSystem",
    "-OnSkillActivationSkillSystem", "-OnKillCounterSkillSystem", "-ExecuteForeignSkillsSystem",
    "-BurstSystem<Projectile>", "-BurstSystem<Instant>", "-DirectionShiftSystem<Projectile>",
    "-DirectionShiftSystem<Instant>", "-AdditionalProjectilesSystem", "-AdditionalProjectilesSystem",
    "-AdditionalProjectilesPrepareSystem", "-MaxCollisionBonusSystem", "-DamageBonusSkillSystem",
    "-FireBurnBonusSkillSystem", "-SummonDamageBonusSkillSystem", "-BurningGroundBonusSkillSystem",
    "-CooldownReduceBonusSkillSystem", "-KnockbackSystem", "-OutcomeDamageSkillSystem", "-WaveParticlesSpawnSystem",
    "-ChargingSkillSystem", "-SplashSystem", "ApplyProcessedSystem", "-ProjectileFinishSystem", "-FinishEffectSystem",
    "-ProjectileLossTargetSystem", "-CollisionPassSetupSystem", "-ProjectileCollisionSystem", "-RayDamageSystem",
    "-UnpackPayloadSystem", "-UnpackMessageSystem", "-UnpackDisableComponentSystem", "-UnpackEnableComponentSystem",
    "-UnpackRemoveComponentSystem", "-UnpackSetComponentSystem", "-CreateEffectSystem", "SpawnSystem",
    "SimpleSpawnSystem", "-DropCollectionSystem", "-ExpandCircleAreaSystem", "-ClonePayloadsSystem",
    "-EvasionSkillSystem", "-FireBurnsSystem", "-SlowingSystem", "-BurningGroundSystem", "-StunSystem",
    "-ReflectDamageSkillSystem", "-FragilitySkillSystem", "-DistanceDamageBonusSkillSystem", "-ApplyDamageSystem",
    "-PushForceSystem", "-KnockAroundSystem", "-KnockAroundDamageSystem", "-ApplyKnockbackSystem",
    "-ProjectileRicochetSkillSystem", "-ArmorSystem", "-IncomeDamageModifierSystem", "-HealthSystem",
    "-ShieldOnDeathSkillSystem", "HealthCameraShakeSystem", "-DeathSystem", "-DropSystem",
    "-CollectExperienceSystem", "-ExperienceSystem", "TargetResetSystem", "AccelerationTargetResetSystem",
    "-PlaySoundClipSystem", "-LossSystem", "-LossExplosionSystem", "-VictorySystem", "DeathStatisticsSystem",
    "DisposeSystem", "RemoveComponentSystem<AcceptsModifications>", "RemoveComponentSystem<Payload>",
    "PlayerVelocityInputSystem", "RvoOpenSystem", "DisabledRvoSystem", "RVOSystem", "FollowTargetSystem",
    "ApplyAccelerationSystem", "VerticalAccelerationSystem", "BounceSystem", "ApplyTrajectorySystem",
    "RemoveComponentSystem<WallHit>", "ApplyVelocitySystem", "ApplyUncontrolledCollisionalAgentVelocitySystem",
    "ApplyControlledCollisionalAgentVelocitySystem", "ApplyCollisionalAgentPositionSystem", "FollowSightSystem",
    "FlowFieldSystem", "PlayerLineOfSightInputSystem", "-AutoAimSystem", "RotationByVelocity",
    "RotationVerticalVelocity", "NoRvoSystem", "RvoCloseSystem", "-StatusesSystem", "NativeAuraDamageSystem",
    "-DamageHitSystem", "DisableComponentSystem<DamageAccumulator>", "TimeSystem"};
// clang-format on

std::string nameOf(const Norvec::ISystem& system) {
  const std::string name = Engine::readableName(typeid(system));
  // "Systems::RemoveComponentSystem<Data::Components::WallHit, …>" is RemoveComponentSystem<WallHit>.
  const size_t open = name.find('<');
  const auto last = [](std::string_view path) { return std::string(path.substr(path.rfind(':') + 1)); };
  if (open == std::string::npos) return last(name);
  const std::string_view argument = std::string_view(name).substr(open + 1, name.find_first_of(",>", open) - open - 1);
  return last(name.substr(0, open)) + "<" + last(argument) + ">";
}

void expectOrder(const GameSchedule::Systems& made, std::span<const std::string_view> planned) {
  std::vector<std::string> names, expected;
  for (const auto& system : made) names.push_back(nameOf(*system));
  for (const std::string_view name : planned)
    if (!name.starts_with('-')) expected.emplace_back(name);
  EXPECT_EQ(names, expected);
}

TEST(Schedule, KeepsTheOrderOfTheGame) {
  Program program;
  program.Begin("1");
  Norvec::World& world = program.GetGame();
  expectOrder(GameSchedule::reactive(world), REACTIVE);
  expectOrder(GameSchedule::everyFrame(world), EVERY_FRAME);
  expectOrder(GameSchedule::everyStep(world), EVERY_STEP);
}

}  // namespace
}  // namespace App
