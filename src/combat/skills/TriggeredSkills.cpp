#include "combat/skills/TriggeredSkills.h"

#include "assets/Factories.h"

namespace Systems {

using namespace Data::Messages;

namespace {

// True on every so many calls.
template <class TCounter>
bool isDue(TCounter& counter) {
  return counter.currentAmount.Add(1) >= counter.targetAmount;
}

bool passesChance(Entity passive) {
  const auto* chance = passive.TryGet<Chance>();
  auto* luck = passive.TryGet<PseudoRandom>();
  return !chance || !luck || luck->Get(chance->value);
}

}  // namespace

template <class TSystem, class TTrigger>
ATriggeredSkillSystem<TSystem, TTrigger>::ATriggeredSkillSystem(World& world)
    : AEntitySetSystem(world),
      _passives(world.GetEntities()
                    .With<RowId, Owner>()
                    .Without<Disabled, Stashed, DoesNotStack, Constructing, Disposing>()
                    .With<TTrigger>()
                    .AsSet()),
      _attacks(world),
      _skills(world.GetEntities().Without<Disposing>().With<Marker<TSystem>>().template AsMultiMap<ChildSkill>()) {}

template <class TSystem, class TTrigger>
void ATriggeredSkillSystem<TSystem, TTrigger>::Init() {
  for (const Entity passive : copyOf(_passives->GetEntities())) AddSkill(passive);
  _added = _passives->EntityAdded.Subscribe([this](Entity passive) { AddSkill(passive); });
}

// A passive that comes back from the stash, or with a saved run, has its skill already.
template <class TSystem, class TTrigger>
void ATriggeredSkillSystem<TSystem, TTrigger>::AddSkill(Entity passive) {
  if (_skills->ContainsKey({passive})) return;
  auto& row = Database::Skill::Require(passive.Get<RowId>());
  DataAccess::SkillFactory::Create(row, _world, passive.Get<Owner>().value, 0, [&](Entity skill) {
    skill.Remove<Cooldown>();
    skill.Set<Cooling>();  // for good
    skill.Set(ChildSkill{passive});
    if (skill.Has<SkillAnimationInfo>()) skill.Set(SkillAnimationInfo{UnitAnimation::None});
    skill.Set<Marker<TSystem>>();
  });
}

template <class TSystem, class TTrigger>
void ATriggeredSkillSystem<TSystem, TTrigger>::Fire(Entity passive) {
  for (const Entity skill : copyOf((*_skills)[{passive}])) skill.Set<Triggered>();
}

template <class TSystem, class TTrigger>
void ATriggeredSkillSystem<TSystem, TTrigger>::Update(float, Entity skill) {
  if (_attacks.TryFire(skill)) skill.Remove<Triggered>();
}

OnDropCollectedSkillSystem::OnDropCollectedSkillSystem(World& world)
    : ATriggeredSkillSystem(world), _collected(world.Subscribe<DropCollectedMessage>([this](const auto& message) {
        for (const Entity passive : copyOf(_passives->GetEntities())) {
          const auto wanted = passive.Get<PickupType>();
          const bool isWanted = wanted == PickupType::Undefined || wanted == message.pickUpType;
          if (isWanted && passive.Get<Owner>().value == message.collector) Fire(passive);
        }
      })) {}

OnSkillActivationSkillSystem::OnSkillActivationSkillSystem(World& world)
    : ATriggeredSkillSystem(world),
      _readySkills(world.GetEntities()
                       .With<Skill, SkillType, ActiveSkill, Owner>()
                       .WhenRemoved<Cooling>()
                       .Without<Disabled, Stashed, DoesNotStack, Constructing, Disposing>()
                       .AsSet()),
      _ready(_readySkills->EntityAdded.Subscribe([this](Entity skill) { Count(skill); })) {}

void OnSkillActivationSkillSystem::Run(float dt) {
  _readySkills->Complete();
  ATriggeredSkillSystem::Run(dt);
}

void OnSkillActivationSkillSystem::Count(Entity readySkill) {
  for (const Entity passive : copyOf(_passives->GetEntities())) {
    const auto* tags = passive.TryGet<TriggeredBy<SkillType>>();
    if (!tags || (readySkill.Get<SkillType>() & tags->value) == SkillType::None) continue;
    if (passive.Get<Owner>().value != readySkill.Get<Owner>().value) continue;
    auto& counter = passive.Get<SkillActivationTrigger>();
    if (!isDue(counter)) continue;
    counter.currentAmount.Set(0);
    if (passesChance(passive)) Fire(passive);
  }
}

OnKillCounterSkillSystem::OnKillCounterSkillSystem(World& world)
    : ATriggeredSkillSystem(world),
      _died(world.Subscribe<DiedMessage>([this](const DiedMessage& message) { Count(message.entity); })) {}

void OnKillCounterSkillSystem::Count(Entity deadUnit) {
  const uint32_t team = deadUnit.Get<TargetType>().TeamValue();
  for (const Entity passive : copyOf(_passives->GetEntities())) {
    if (passive.Get<TargetType>().TeamValue() != team) continue;
    auto& counter = passive.Get<KillCounter>();
    if (!isDue(counter) || passive.Get<Owner>().value.IsEnabled<Busy>()) continue;
    counter.currentAmount.Set(0);
    Fire(passive);
  }
}

}  // namespace Systems
