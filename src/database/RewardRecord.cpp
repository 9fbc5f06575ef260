/*
 * Copies a reward row without the skills marked EXCLUDED_PLATFORM, and lowers size to what the
 * pool has left: 5 becomes 3 if three skills remain.
 */
#include "database/RewardRecord.h"

namespace Database::DTO {

Reward::Reward(const Database::Reward& row)
    : Id(row.GetId()), Index(row.GetIndex()), size(row.size().Get()), threshold(row.threshold().Get()) {
  const auto isExcluded = [](const Skill* skill) { return skill->platform().Get() == EXCLUDED_PLATFORM; };
  if (Skill* own = row.skill(); own && !isExcluded(own)) skill = own;
  if (const SkillPool* source = row.pool()) pool = source->skills();
  if (!pool) return;
  // A pool emptied here stays an empty list, not nullopt.
  std::erase_if(*pool, isExcluded);
  if (const auto count = static_cast<int32_t>(pool->size()); count < size) size.Set(count);
}

}  // namespace Database::DTO
