#pragma once
// What a skill is and how it attacks.

#include "data/Damage.h"
#include "data/ViewSettings.h"

// clang-format off
namespace Data::Components {

inline constexpr float UNLIMITED = std::numeric_limits<float>::infinity();

namespace Fight {
struct Skill        { ECS(128, 4096) RowId id; std::string name; NumInt level; };
struct Quality      { NumInt value; };
struct ActiveSkill  { ECS(1, 4096) };  // fires by itself
struct Boss         { ECS(1, 4096) };
struct Processed    { ECS(1, 4096) };  // passive skills no longer change it
struct EffectCreator     { ECS(128, 4096) std::string address; bool isSimple{}, isLooping{}, isOnGround{}; float groundHeight{}; };
struct EffectCreatorSpec { ECS(128, 4096) std::string subAddress; bool randomize{}; };
struct EffectChain  { std::vector<RowId> Ids; std::vector<TriggerType> triggerTypes; };  // the same index belongs together
struct HasEffect    { ECS(32, 4096) RowId id; };
struct CameraShake  { float amplitude{}, frequency{}, time{}; };

namespace Attacks {
struct Attack       { ECS(1024, 4096) MODIFIABLE Num damage; };
struct Ranged       { ECS(128, 4096) std::string projectileName; };
struct Splash       { ECS(32, 4096) Num radius, mult; };
struct FixedAngle   { Num value; };  // degrees
struct Boomerang    { ECS(1, 4096) };
struct Untargeted   { ECS(1, 4096) };
}  // namespace Attacks

namespace ActiveSkills {
struct Radius       { ECS(1024, 4096) Num value = UNLIMITED; };
struct RangeLimit   { ECS(1024, 4096) Num value = UNLIMITED; };
struct SkillAnimationInfo {
  ECS(1024, 4096) UnmanagedEnum<UnitAnimation> animationType;
  bool IsAnimated() const { return animationType != UnitAnimation::None; }
};
struct SkillPreparationInfo { ECS(32, 4096) std::string preparationLink; PreparationType preparationType{}; Num preparationTime; NumBool dynamicTargeting; };
struct Preparing    { ECS(1, 4096) NumBool dynamicTargeting; Num timeRemaining; Num2 segment; };  // from the source to the aim

namespace Attacks {
struct Aimed        {};  // at the cursor, while the player aims
struct Linear       { ECS(1, 4096) };
struct TopDown      { ECS(32, 4096) Num initialHeight; };
struct EffectLauncher { ECS(128, 4096) std::string address; bool isSimple{}, isLooping{}, isOnGround{}; float groundHeight{}; TriggerType triggerType{}; };
namespace Instant {
struct Instant      { ECS(32, 4096) Num maxDistance, minDistance; NumBool randomTarget; };
}  // namespace Instant
}  // namespace Attacks
using Attacks::Aimed;
using Attacks::EffectLauncher;
using Attacks::Instant::Instant;
using Attacks::Linear;
using Attacks::TopDown;

namespace Skills {
struct Meteorite    { Num burnRadius, burnDamage, burnDuration, burnTick; };
struct ShockWave    { Assets::TraceData traceData; Num effectRadius; };
struct Summoner     { RowId unitId; NumInt capacity; NumBool isAttacker; };
}  // namespace Skills
using namespace Skills;

}  // namespace ActiveSkills
using namespace ActiveSkills;

}  // namespace Fight
}  // namespace Data::Components
// clang-format on
