#include "assets/Factories.h"

#include "data/Interactions.h"
#include "data/Shop.h"
#include "data/Visuals.h"

namespace DataAccess {
namespace {

// What every skill has, whatever its mechanic.
void fillCommon(Database::Skill& row, Entity eSkill) {
  eSkill.SetDisabled<InProgressSkill>();
  eSkill.Set(row.tags().Get());
  eSkill.Set(Quality{row.quality().Get()});
  if (const SkillType triggers = row.triggertags(); triggers != SkillType::None)
    eSkill.Set(TriggeredBy<SkillType>{triggers});
  if (row.cooldown() > 0) {
    eSkill.Set(Cooldown{row.cooldown().Get()});
    eSkill.Set<Cooling>();
  }
  if (const Database::Projectile* projectile = row.projectile()) eSkill.Set(Ranged{projectile->name()});
  if (const Database::Effect* effect = row.effect()) eSkill.Set(HasEffect{effect->GetId()});
  if (const auto effects = row.effectChain()) {
    EffectChain chain;
    for (const Database::Effect* effect : *effects) {
      chain.Ids.push_back(effect->GetId());
      chain.triggerTypes.push_back(effect->triggerType());
    }
    eSkill.Set(chain);
  }
  if (const std::string sound = row.sound().value_or(""); sound.find_first_not_of(' ') != sound.npos)
    eSkill.SetDisabled(SoundClip{.groupName = sound, .usePan = true});
  if (const Database::Shake* shake = row.shake())
    eSkill.SetDisabled(CameraShake{shake->amplitude(), shake->frequency(), shake->time()});
}

// Skills that hit an area or push do so through a child that works on their damage.
template <class T>
void addOutputChild(Entity eSkill, Entity eOwner, const T& component) {
  const Entity eChild = eSkill.GetWorld()->CreateEntity();
  eChild.Set(Owner{eOwner});
  eChild.Set(component);
  eChild.Set(ChildSkill{eSkill});
  eChild.Set<WorksOnParent>();
  eChild.Set(SkillType::None);
}

void fillClosing(Database::Skill& row, Entity eSkill, Entity eOwner) {
  const SkillType tags = row.tags();
  if (has(tags, SkillType::Aoe) && !has(tags, SkillType::Passive))
    addOutputChild(eSkill, eOwner, Splash{row.GetFloat("radius"), row.GetFloat("mult", 1)});
  if (has(tags, SkillType::Knockback) && !has(tags, SkillType::Passive))
    addOutputChild(eSkill, eOwner,
                   Knockback{row.GetFloat("speed"), row.GetFloat("acceleration"), std::numeric_limits<float>::max()});
  if (row.isActive()) {
    eSkill.SetDisabled(WaitingInteraction{AbortBehaviour::None});
    eSkill.Set(SkillAnimationInfo{row.animation()});
  }
  if (row.isHidden()) eSkill.Set<Hidden>();
  eSkill.SetDisabled<Disabled>();
  eSkill.SetDisabled<DoesNotStack>();
}

void addChildren(const std::optional<std::vector<Database::Skill*>>& rows, Entity eSkill, Entity eOwner,
                 bool worksOnParent) {
  if (!rows) return;
  for (Database::Skill* row : *rows) {
    if (row->platform() == Database::EXCLUDED_PLATFORM) continue;
    construct(*eSkill.GetWorld(), [&](Entity eChild) {
      eChild.Set(ChildSkill{eSkill});
      if (worksOnParent) eChild.Set<WorksOnParent>();
      SkillFactory::Build(*row, eChild, eOwner, 0);
    });
  }
}

}  // namespace

Entity SkillFactory::Create(Database::Skill& row, World& world, Entity eOwner, int sortingOrder,
                            const std::function<void(Entity)>& modify) {
  return construct(world, [&](Entity eSkill) {
    Build(row, eSkill, eOwner, sortingOrder);
    if (modify) modify(eSkill);
  });
}

void SkillFactory::Build(Database::Skill& row, Entity eSkill, Entity eOwner, int sortingOrder) {
  const bool isPlayers = eOwner.Has<PlayerComponent>();
  eSkill.Set(Owner{eOwner});
  eSkill.Set(Skill{row.GetId(), row.name(), row.level().Get()});
  eSkill.Set(SortingOrder{sortingOrder});
  if (isPlayers) eSkill.Set(Cost{row.level().Get()});
  eSkill.Set(eOwner.Get<TargetType>().OppositeTeam(true));
  if (row.range() > 0 && !isPlayers) {
    eSkill.Set(RangeLimit{row.range().Get()});
    eSkill.Set<OutOfRange>();
  }
  fillCommon(row, eSkill);
  FillMechanic(row, eSkill, eOwner);
  fillClosing(row, eSkill, eOwner);
  if (const Database::SkillPreparation* preparation = row.preparation())
    eSkill.Set(SkillPreparationInfo{preparation->link().value_or(""), preparation->type(),
                                    preparation->duration().Get(), preparation->retarget().Get()});
  addChildren(row.subSkills(), eSkill, eOwner, true);
  addChildren(row.combineWith(), eSkill, eOwner, false);
}

}  // namespace DataAccess
