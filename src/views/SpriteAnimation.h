#pragma once
// Move sprite animations on and show their frames. When a clip's event is due, the view that started the clip hears of
// it and may name the clip that follows. An animation that ends with nothing to follow ends its entity, unless that is
// a living unit: no missing picture kills anybody.

#include "data/SceneLinks.h"
#include "data/Systems.h"
#include "engine/canvas/Image.h"
#include "engine/draw/SpriteRenderer.h"

namespace Data::Components::Visuals::Animations {
// Sprites by direction of movement.
struct SimpleAnimationSet {
  ECS(32, 256)
  SAVED(Never)
  std::vector<std::span<const Engine::Sprite* const>> sprites;
  bool reactToVelocity{};
  glm::vec2 fixed{0};  // zero: where the creature goes or looks
};
}  // namespace Data::Components::Visuals::Animations

namespace Systems::Animation {

// What a clip shows after so many seconds. It needs sprites.
const Engine::Sprite& frameAt(const SimpleAnimation& clip, float time);

class BaseAnimationSystem : public AEntitySetSystem {
 public:
  using Query = Filters<With<SimpleAnimation>, Without<Disposing, Disabled>>;

  explicit BaseAnimationSystem(World& world);
  void Run(float dt) override;

 protected:
  void Update(float dt, Entity entity) override;
  void PostUpdate(float dt) override;

  // False: the clip stands still and nothing is drawn.
  virtual bool IsPlaying(Entity entity, const SimpleAnimation& animation);
  virtual void Draw(float, Entity, SimpleAnimation&) {}

 private:
  void End(Entity entity) const;
  void MoveOn(float dt, Entity entity, SimpleAnimation& animation);
  void FireEvents(SimpleAnimation& animation, SimpleAnimation& next);

  std::vector<Entity> _due;  // whose clips come to an event in this step
  RecordManager& _recordManager;
  BlockExecutionScope _blockingScope;  // receivers must not change the set that is being walked
};

class SimpleAnimationSystem final : public BaseAnimationSystem {
 public:
  using Query = Filters<BaseAnimationSystem::Query, With<SceneRef<Engine::SpriteRenderer>>, Without<OutOfView>>;

  // With `skipEmptyFixedFrames`, only the last fixed step before a frame draws.
  SimpleAnimationSystem(World& world, bool skipEmptyFixedFrames)
      : BaseAnimationSystem(world), _skipEmptyFixedFrames(skipEmptyFixedFrames) {}

 protected:
  bool IsPlaying(Entity entity, const SimpleAnimation& animation) override;
  void Draw(float dt, Entity entity, SimpleAnimation& animation) override;

 private:
  bool _skipEmptyFixedFrames;
};

// Animates images of the interface. Each frame has its own size and pivot, unless the entity ignores them.
class HUDAnimationSystem final : public BaseAnimationSystem {
 public:
  using Query = Filters<BaseAnimationSystem::Query, With<SceneRef<Engine::Image>>>;
  using BaseAnimationSystem::BaseAnimationSystem;

 protected:
  bool IsPlaying(Entity entity, const SimpleAnimation& animation) override;
  void Draw(float dt, Entity entity, SimpleAnimation& animation) override;
};

// Keeps what nobody sees going, for the sake of its events. Units that stand or walk have none and keep still.
class NoRenderAnimationSystem final : public BaseAnimationSystem {
 public:
  using Query = Filters<BaseAnimationSystem::Query, With<OutOfView>>;
  using BaseAnimationSystem::BaseAnimationSystem;

 protected:
  bool IsPlaying(Entity entity, const SimpleAnimation& animation) override;
};

// Gives the layers of the player's creature the sprites of the direction in which it goes or looks.
class AnimationSetSystem final : public AEntitySetSystem {
 public:
  using Query = Filters<With<SimpleAnimationSet, SimpleAnimation>, Without<Disabled, Disposing, OutOfView>>;

  explicit AnimationSetSystem(World& world);

  static constexpr int SECTORS = 8;
  // Of a direction on the ground: up is 0, right is 2, down is 4, left is 6.
  static int SectorOf(float angle);
  // Degrees from a direction to straight down.
  static float AngleOf(glm::vec2 direction);

 protected:
  void PreUpdate(float dt) override;
  void Update(float dt, Entity layer) override;

 private:
  EntitySet& _losSet;  // the player
  glm::vec2 _losDirection{0}, _velDirection{0};
  float _previousAngle = 0;  // of the last movement; kept while it stands
};

}  // namespace Systems::Animation
