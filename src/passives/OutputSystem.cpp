#include "passives/OutputSystem.h"

namespace Systems {

bool worksOn(Entity passive, Entity output) {
  const Entity creator = output.Get<CreatedBy>().value;
  if (passive.IsEnabled<WorksOnParent>()) return passive.Get<ChildSkill>().parent == creator;
  const auto* tags = creator.TryGet<SkillType>();
  return tags && (*tags & passive.Get<TriggeredBy<SkillType>>().value) != SkillType::None;
}

}  // namespace Systems
