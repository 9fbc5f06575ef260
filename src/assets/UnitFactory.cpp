#include "assets/ContainerManager.h"
#include "assets/Factories.h"
#include "data/Interactions.h"
#include "data/Markers.h"

namespace DataAccess {
namespace {

constexpr glm::vec2 UP = {0, 1};

void fillPlayer(const Database::Unit& row, Entity eUnit) {
  const auto& parameters = Database::PlayerParameters::Require(eUnit.GetWorld()->Get<LevelInfo>().playerParamsName);
  eUnit.Set(LineOfSight{UP});
  eUnit.Set(RVOAgent{0.f, row.radiusWeak().Get()});
  eUnit.Set(DropCollector{static_cast<float>(parameters.dropCollectionRadius())});
  eUnit.Set(ExperienceReceiver{.firstLevel = parameters.experienceLvl1().Get(),
                               .delta = parameters.experienceDelta().Get(),
                               .multiplier = parameters.experienceMult().Get(),
                               .mult = 1});
  eUnit.Set(PlayerComponent{.speed = row.speed().Get()});
}

void fillOthers(const Database::Unit& row, Entity eUnit, TargetType targetType) {
  if (row.damage() > 0) UnitFactory::CreateMelee(row, eUnit, targetType);
  if (row.health() > 0) eUnit.Set(RVOAgent{row.speed().Get(), row.radiusWeak().Get(), row.range().Get()});
  eUnit.Set(LineOfSight{UP});
  eUnit.Set(KnockbackReceiver{true});
}

}  // namespace

const Engine::SceneObject& UnitFactory::TemplateOf(UnitClass unitClass, const Engine::SceneObject& fallback) {
  const auto* own = AssetContainers::ContainerManager::UnitTemplates().TryGetValue(Core::ToString(unitClass));
  return own ? *own : fallback;
}

Entity UnitFactory::Create(Database::Unit& row, World& world, TargetType targetType, glm::vec2 position,
                           const Engine::SceneObject& fallback) {
  return construct(world, [&](Entity eUnit) { Fill(row, eUnit, targetType, position, fallback); });
}

void UnitFactory::Fill(Database::Unit& row, Entity eUnit, TargetType targetType, glm::vec2 position,
                       const Engine::SceneObject& fallback) {
  const UnitType type = row.type();
  eUnit.Set(row.type());
  eUnit.Set(row.unitClass().Get());
  eUnit.Set(row.GetId());
  eUnit.Set(targetType);
  eUnit.Set(ScenoComponent::Of(Instantiate(TemplateOf(row.unitClass(), fallback), toWorld(position))));
  eUnit.Set(Position::Of(position));
  eUnit.Set<Velocity>();
  eUnit.Set(Interactor{false});
  eUnit.SetDisabled<Busy>();
  eUnit.SetDisabled<Casting>();
  eUnit.SetDisabled<Stunned>();
  eUnit.SetDisabled<OutOfRange>();
  eUnit.SetDisabled<DamageAccumulator>();
  eUnit.Set<IDamageBridge>(std::make_shared<DamageBridge>());
  eUnit.Set(Health{row.health().Get()});
  eUnit.Set<IncomeDamageModifier>();
  eUnit.Set(Armor{row.armor().Get()});
  if (targetType.TeamValue() == TargetType::ENEMY && row.experience() > 0)
    eUnit.Set(ExperienceProvider{row.experience().Get()});

  if (has(type, UnitType::Player)) {
    fillPlayer(row, eUnit);
  } else {
    fillOthers(row, eUnit, targetType);
  }
  eUnit.Set(UnitAnimationInfo{row.flipAnimation()});
  if (const UnitShadow shadow = row.shadow(); shadow != UnitShadow::None) eUnit.Set(shadow);
  if (const auto knock = row.knockParams(); knock && type != UnitType::Player) AddKnocker(*knock->front(), eUnit);
  SetupSkills(row, eUnit);
  SetupSounds(row, eUnit);
}

void UnitFactory::AddKnocker(const Database::knockParams& knock, Entity eUnit) {
  const Entity eKnocker = eUnit.GetWorld()->CreateEntity();
  eKnocker.Set(Owner{eUnit});
  eKnocker.SetDisabled(Knockback{knock.speed().Get(), knock.acceleration().Get(), knock.maxSpeed().Get()});
  eKnocker.Set<Marker<KnockingAround>>();
  eUnit.Set<KnockingAround>();
  eUnit.Set(KnockbackReceiver{false});
}

Entity UnitFactory::CreateMelee(const Database::Unit& row, Entity eUnit, TargetType unitTargetType) {
  return construct(*eUnit.GetWorld(), [&](Entity eSkill) {
    eSkill.Set<ActiveSkill>();
    eSkill.SetDisabled<InProgressSkill>();
    eSkill.Set(Radius{row.range().Get()});
    eSkill.Set(Attack{row.damage().Get()});
    eSkill.Set(Cooldown{1 / row.attackSpeed()});
    eSkill.Set<Cooling>();
    eSkill.SetDisabled(WaitingInteraction{AbortBehaviour::None});
    eSkill.Set(Owner{eUnit});
    eSkill.Set(TargetType{unitTargetType.MatchTeam(TargetType::PLAYER) ? TargetType::ENEMY : TargetType::PLAYER});
    eSkill.Set(SkillType::Melee);
    eSkill.Set(SkillAnimationInfo{UnitAnimation::Attack});
  });
}

void UnitFactory::SetupSkills(const Database::Unit& row, Entity eUnit) {
  int sortingOrder = 0;
  if (const auto skills = row.skills())
    for (Database::Skill* skill : *skills)
      if (skill->platform().Get() != Database::EXCLUDED_PLATFORM)
        SkillFactory::Create(*skill, *eUnit.GetWorld(), eUnit, sortingOrder++);
}

// Sounds belong to a class of units: its first unit of the run brings them.
void UnitFactory::SetupSounds(const Database::Unit& row, Entity eUnit) {
  if (row.HasOwnVoice()) return;
  const auto sounds = row.sounds();
  auto* resolver = eUnit.GetWorld()->TryGet<IGameSoundsResolver>();
  const UnitClass unitClass = row.unitClass();
  if (!sounds || !resolver || resolver->HasContainer(unitClass)) return;
  resolver->CreateContainer(unitClass);
  for (const Database::sounds* sound : *sounds)
    resolver->AddSound(unitClass, sound->animation(),
                       {sound->groupName().value_or(""), sound->variationName().value_or(""), sound->usePan()});
}

}  // namespace DataAccess
