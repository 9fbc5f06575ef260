#include "passives/OutputSystem.h"

namespace Systems {

bool worksOn(Entity passive, Entity output) {
  const Entity creator = output.Get<CreatedBy>().value;
  if (passive.IsEnabled<WorksOnParent>()) return passive.Get<ChildSkill>().parent == creator;
  const auto* tags = creator.TryGet<SkillType>();
  return tags && (*tags & passive.Get<TriggeredBy<SkillType>>().value) != SkillType::None;
}

EntityQueryBuilder passivesInUse(World& world, Works works) {
  auto query = world.GetEntities().Without<Stashed, DoesNotStack, Constructing, Disabled, Disposing>();
  if (works == Works::OnParent) return query.With<WorksOnParent>();
  if (works == Works::ByTags) return query.With<TriggeredBy<SkillType>>();
  return query.WithEither<WorksOnParent, TriggeredBy<SkillType>>();
}

}  // namespace Systems
