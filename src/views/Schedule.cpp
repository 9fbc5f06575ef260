#include "views/Schedule.h"

#include "combat/projectiles/RaySystems.h"
#include "views/AnimationSystem.h"
#include "views/CursorFeedback.h"
#include "views/HealthCameraShakeSystem.h"
#include "views/OutOfViewSystem.h"
#include "views/SpriteAnimation.h"
#include "views/marks/Gradients.h"
#include "views/marks/HPBars.h"
#include "views/marks/Markers.h"
#include "views/marks/Recoil.h"
#include "views/marks/StatusIcons.h"

namespace views {

using namespace Systems;

void cull(SystemList& step) { step.Add<OutOfViewSystem>().Add<Animation::AnimationSystem>(); }

void draw(SystemList& step) {
  step.Add<DrawRaySystem>().Add<RecoilSystem>().Add<GradientShaderSystem>();
  step.Add<UnderCursorSystem>().Add<DrawHPBarSystem>().Add<MarkerSystem>();
  step.Add<Animation::HUDAnimationSystem>();  // also fills the signs that have just come
}

void showFirstFrame(Norvec::World& world) {
  Norvec::Make<Animation::AnimationSetSystem>(world)->Run(0);
  Norvec::Make<Animation::SimpleAnimationSystem>(world, false)->Run(0);
  Norvec::Make<DrawRaySystem>(world)->Run(0);
  Norvec::Make<DrawStatusIconSystem>(world)->Run(0);
}

void animate(SystemList& step) {
  step.Add<Animation::AnimationSetSystem>()
      .Add<Animation::SimpleAnimationSystem>(true)
      .Add<Animation::NoRenderAnimationSystem>();
}

void mark(SystemList& step) { step.Add<DrawStatusIconSystem>().Add<HPBarSystem>(); }

void shakeOnPain(SystemList& step) { step.Add<HealthCameraShakeSystem>("player_damage"); }

void blinkWhenHit(SystemList& step) { step.Add<DamageHitSystem>(); }

}  // namespace views
