/*
 * Moves sprite clips on by a step and shows the frame they have reached. Update handles looping
 * clips and those with no event due at once; the others wait in a list until PostUpdate, where
 * their receivers are called in order of age. Changes to entities are recorded during the walk and
 * carried out after it. Derived systems decide through IsPlaying and Draw whether a clip runs and
 * where its sprite goes, while a separate system picks the sprites that suit the player's
 * direction.
 */
#include "views/SpriteAnimation.h"

#include "core/ImageExtensions.h"
#include "engine/loop/Clock.h"

namespace Systems::Animation {

namespace Clock = Engine::Clock;

// One sprite lasts one fixed step: with a step of 0.02 s, a time of 0.05 gives sprite 2. Past the
// end the last sprite stays.
const Engine::Sprite& frameAt(const SimpleAnimation& clip, float time) {
  const auto frame = static_cast<size_t>(time / Clock::fixedStep);
  return *clip.sprites[std::min(frame, clip.sprites.size() - 1)];
}

BaseAnimationSystem::BaseAnimationSystem(World& world)
    : AEntitySetSystem(world), _recordManager(world.Get<Norvec::RecordManager>()), _blockingScope(_recordManager) {}

void BaseAnimationSystem::Run(float dt) {
  {
    // The scope has to close before Execute, whose recorded changes may alter the set.
    const Subscription blocked = _blockingScope.Open();
    AEntitySetSystem::Run(dt);
  }
  _recordManager.Execute();
}

bool BaseAnimationSystem::IsPlaying(Entity entity, const SimpleAnimation& animation) {
  if (!animation.sprites.empty()) return true;
  End(entity);
  return false;
}

// A unit whose Health is disabled counts as dead here, just like a thing that has none.
static bool livesOn(Entity entity) { return entity.IsEnabled<Health>(); }

void BaseAnimationSystem::End(Entity entity) const {
  if (!livesOn(entity)) _recordManager.Record(entity).Set<Disposing>();
}

void BaseAnimationSystem::Update(float dt, Entity entity) {
  auto& animation = entity.Get<SimpleAnimation>();
  if (!IsPlaying(entity, animation)) return;

  const float time = animation.time + animation.speed * dt;
  // A looping clip never gets as far as the events below. With a length of 0.5, a time of 0.52
  // wraps to 0.02; a length of 0 gives 0, as fmod would yield no number.
  if (animation.loop) {
    const bool isOver = !(time >= 0 && time < animation.length);
    animation.time = !isOver ? time : animation.length > 0 ? std::fmod(time, animation.length) : 0;
    Draw(dt, entity, animation);
    return;
  }
  const auto next = static_cast<size_t>(animation.nextEventIndex);
  const bool isDue = next < animation.events.size() && time >= animation.events[next].time;
  // The new time isn't stored for a clip that waits, because MoveOn works it out again from the
  // old one.
  isDue ? _due.push_back(entity) : MoveOn(dt, entity, animation);
}

// Blows of one moment land in the order of age. That of the set changes when corpses leave it, which no save holds.
void BaseAnimationSystem::PostUpdate(float dt) {
  _world.SortByAge(_due);
  // An entity that has left the set since Update is passed over.
  for (const Entity entity : _due)
    if (Set->Contains(entity)) Take(entity, [&] { MoveOn(dt, entity, entity.Get<SimpleAnimation>()); });
  _due.clear();
}

void BaseAnimationSystem::MoveOn(float dt, Entity entity, SimpleAnimation& animation) {
  const float time = animation.time + animation.speed * dt;
  animation.time = std::min(time, animation.length);
  SimpleAnimation next = animation;
  FireEvents(animation, next);
  // A receiver ends the entity by emptying `next`. The old clip is drawn once more, at the time it
  // has reached.
  if (next.IsEmpty() || next.sprites.empty()) {
    Draw(dt, entity, animation);
    End(entity);
    return;
  }
  if (next != animation) {
    // What the old clip overshot is credited to the new one: 0.53 s into a length of 0.5 starts it
    // at 0.03. If the event came before the end, the difference is negative and the new clip
    // starts at 0.
    next.time = std::clamp(time - animation.length, 0.f, next.length);
    _recordManager.Record(entity).Set(next);  // for those who watch the component
    animation = next;
  }
  Draw(dt, entity, animation);
}

void BaseAnimationSystem::FireEvents(SimpleAnimation& animation, SimpleAnimation& next) {
  const auto count = static_cast<int32_t>(animation.events.size());
  // One long step may pass several events. They fire in their order, and one without a receiver
  // still counts as fired.
  while (animation.nextEventIndex < count) {
    const SimpleAnimation::Event& event = animation.events[static_cast<size_t>(animation.nextEventIndex)];
    if (animation.time < event.time) return;
    const SimpleAnimation playing = animation;
    if (IAnimationEventReceiver* receiver = animation.eventReceiver.Get()) receiver->Process(event.key, playing, next);
    if (animation != playing || animation.time != playing.time) {  // the receiver itself began a clip, which stays
      // With both alike, MoveOn sees no change and leaves the new clip at its own time and event
      // index.
      next = animation;
      return;
    }
    ++animation.nextEventIndex;
  }
}

bool SimpleAnimationSystem::IsPlaying(Entity entity, const SimpleAnimation& animation) {
  if (BaseAnimationSystem::IsPlaying(entity, animation)) return true;
  auto* renderer = entity.Get<SceneRef<Engine::SpriteRenderer>>().component.Get();
  // A living unit keeps its last picture when its clip has no sprites.
  if (renderer && !livesOn(entity)) renderer->SetEnabled(false);
  return false;
}

void SimpleAnimationSystem::Draw(float dt, Entity entity, SimpleAnimation& animation) {
  constexpr double ROUNDING = 1e-6;  // seconds, by which a frame may seem to be later than its last step
  // Say the frame is at 10.05 and steps take 0.02: those from 10.00 and 10.02 end too early and
  // are skipped, the one from 10.04 draws. The clip's time moves on in any case.
  if (_skipEmptyFixedFrames && Clock::fixedTime() + dt + ROUNDING < Clock::time()) return;
  const Engine::Sprite* sprite = &frameAt(animation, animation.time);
  if (std::exchange(animation.shown, sprite) == sprite) return;  // most frames last for several steps
  if (auto* renderer = entity.Get<SceneRef<Engine::SpriteRenderer>>().component.Get()) renderer->sprite = sprite;
}

bool HUDAnimationSystem::IsPlaying(Entity entity, const SimpleAnimation& animation) {
  if (BaseAnimationSystem::IsPlaying(entity, animation)) return true;
  if (auto* image = entity.Get<SceneRef<Engine::Image>>().component.Get()) image->SetEnabled(false);
  return false;
}

void HUDAnimationSystem::Draw(float, Entity entity, SimpleAnimation& animation) {
  auto* image = entity.Get<SceneRef<Engine::Image>>().component.Get();
  if (!image) return;
  const Engine::Sprite& sprite = frameAt(animation, animation.time);
  image->SetSprite(&sprite);
  if (!entity.Has<IgnorePivots>()) Core::ImageExtensions::ApplyPivots(*image, sprite);
}

bool NoRenderAnimationSystem::IsPlaying(Entity entity, const SimpleAnimation& animation) {
  static constexpr int32_t IDLE = animationKey("idle"), RUN = animationKey("run");
  const bool standsStill = animation.loop && (animation.key == IDLE || animation.key == RUN);
  // The base is asked first, so that a clip without sprites still ends its entity.
  return BaseAnimationSystem::IsPlaying(entity, animation) && !standsStill;
}

AnimationSetSystem::AnimationSetSystem(World& world)
    : AEntitySetSystem(world),
      _losSet(world.GetEntities().With<LineOfSight, Velocity, PlayerComponent>().SharedSet()) {}

float AnimationSetSystem::AngleOf(glm::vec2 direction) {
  const float length = glm::length(direction);
  if (length < 1e-15f) return 0;
  // The cosine is measured against straight down, so down is 0, right -90, left 90 and up 180.
  // Rounding could push the quotient past 1, where acos gives no number, hence the clamp.
  const float angle = glm::degrees(std::acos(std::clamp(-direction.y / length, -1.f, 1.f)));
  return direction.x > 0 ? -angle : angle;
}

int AnimationSetSystem::SectorOf(float angle) {
  // Half a sector is added so that each one is centred on its direction: down gives 202.5 / 45,
  // sector 4; up gives 382.5 / 45, which is 8 and wraps to 0.
  return static_cast<int>(std::floor((angle + 22.5f + 180) / 45)) % SECTORS;
}

void AnimationSetSystem::PreUpdate(float) {
  if (_losSet.Count() == 0) return;
  const Entity player = _losSet.GetEntities()[0];
  _losDirection = player.Get<LineOfSight>().value;
  _velDirection = player.Get<Velocity>().value;
}

void AnimationSetSystem::Update(float, Entity layer) {
  if (_losSet.Count() == 0) return;
  const auto& set = layer.Get<SimpleAnimationSet>();
  float angle = _previousAngle;
  if (set.fixed != glm::vec2(0)) {
    angle = AngleOf(set.fixed);
  } else if (!set.reactToVelocity) {
    angle = AngleOf(_losDirection);
  } else if (_velDirection != glm::vec2(0)) {
    angle = _previousAngle = AngleOf(_velDirection);
  }
  // Only the sprites change, not the time, so a creature that turns doesn't begin its stride anew.
  // The set needs sprites for all eight sectors.
  layer.Get<SimpleAnimation>().sprites = set.sprites[static_cast<size_t>(SectorOf(angle))];
}

}  // namespace Systems::Animation
