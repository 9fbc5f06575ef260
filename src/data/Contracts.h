#pragma once
// Through these the simulation calls views, pools and containers without knowing their classes. View contracts are also
// components: `entity.Get<IUnit>().Idle()`.

#include "data/Movement.h"
#include "data/ViewSettings.h"

namespace Engine {
class Image;
class Sprite;
class Transform;
}  // namespace Engine

namespace Data {

namespace Components::Visuals::Animations {
struct SimpleAnimation;
}

namespace Contracts {

using Components::Visuals::Animations::SimpleAnimation;
using Engine::Ref;
using Engine::SceneObject;

#define SCENE_CONTRACT(Name)          \
  using Holder = ::Engine::Ref<Name>; \
  virtual ~Name() = default

// --- Assets

template <class K, class V>
class IContainer {
 public:
  virtual ~IContainer() = default;
  // Null when there is none; `Get` raises then.
  virtual const V* TryGetValue(const K& key) const = 0;
  virtual std::vector<K> GetKeys() const = 0;
  const V& Get(const K& key) const {
    if (const V* value = TryGetValue(key)) return *value;
    throw Engine::KeyNotFoundError("The container doesn't have what was asked for");
  }
};

// The animations of a unit class, projectile, effect or pickup. A key may have variations: "run-0", "run-1" …
class IAnimationContainer : public IContainer<std::string, SimpleAnimation> {
 public:
  virtual int GetVariationsCount(const std::string& key) const = 0;
  virtual std::span<const SimpleAnimation> GetVariations(const std::string& key) const = 0;
  // One animation made of the clips `parts` in a row, kept under `key`; null when one is missing.
  virtual const SimpleAnimation* TryGetSequence(const std::string& key, const std::vector<std::string>& parts) = 0;
};

// --- Views

class IAnimatorView {
 public:
  SCENE_CONTRACT(IAnimatorView);
  void SetPosition(glm::vec2 position) { SetPosition(toWorld(position)); }
  virtual void SetPosition(glm::vec3 position) = 0;
  virtual void Restore(bool flip) = 0;  // takes over the state of a saved view
  virtual bool IsFlipped() const = 0;   // faces left
};

class IUnit {
 public:
  ECS(1024, 4096)
  SAVED(Never)
  SCENE_CONTRACT(IUnit);
  virtual void Setup(IAnimationContainer& animations, const Assets::Units::Settings& settings) = 0;
  virtual void SetDirection(float sign) = 0;  // positive: right
  virtual void Idle() = 0;
  virtual void Run() = 0;
  virtual void Push() = 0;
  virtual void Prepare() = 0;
  virtual void Attack(Entity target) = 0;
  virtual void Attack(glm::vec2 direction) = 0;
  virtual void Cast(Entity target) = 0;
  virtual void Cast(glm::vec2 direction) = 0;
  virtual void Die() = 0;
  virtual void Charge(float speedMult, float animSpeedMult) = 0;
};

class IProjectile {
 public:
  SCENE_CONTRACT(IProjectile);
  virtual void Setup(IAnimationContainer& animations, const Assets::Projectiles::Settings& settings) = 0;
  virtual void Begin() = 0;
  virtual bool End() = 0;  // false: the view is still busy, the entity must wait
};

class IDrop {
 public:
  ECS(256, 4096)
  SAVED(Never)
  SCENE_CONTRACT(IDrop);
  virtual void Setup(IAnimationContainer& animations) = 0;
  virtual void Begin() = 0;
  virtual void End() = 0;
};

class ISimpleEffect {
 public:
  SCENE_CONTRACT(ISimpleEffect);
  virtual void Setup(IAnimationContainer& animations, const std::string& address) = 0;
  virtual void Begin() = 0;
  virtual void End() = 0;
  virtual bool IsDestroying() const = 0;
  // A payload that the effect releases at that moment of its animation; none when its container has gone.
  virtual Entity TryAllocatePayloadForEvent(Events event = Events::Out) = 0;
};

class IAnimationEventReceiver {
 public:
  SCENE_CONTRACT(IAnimationEventReceiver);
  // A timed event of `animation` fired. `next` is what plays afterwards; it may be replaced or cleared.
  virtual void Process(const std::string& event, const SimpleAnimation& animation, SimpleAnimation& next) = 0;
};

// The receiver for whoever isn't a scene component. It hears of events as long as it lives.
class GenericAnimationProcessor final : public Engine::Mortal, public IAnimationEventReceiver {
 public:
  using Function =
      std::function<void(const std::string& event, const SimpleAnimation& animation, SimpleAnimation& next)>;

  explicit GenericAnimationProcessor(Function process) : _process(std::move(process)) {}
  void Process(const std::string& event, const SimpleAnimation& animation, SimpleAnimation& next) override {
    if (_process) _process(event, animation, next);
  }

 private:
  Function _process;
};

class IRotatable {
 public:
  ECS(256, 4096)
  SCENE_CONTRACT(IRotatable);
  virtual void Rotate(glm::vec2 direction) = 0;
  virtual void Rotate(const glm::quat& rotation) = 0;
  virtual void AddRotation(const glm::quat& rotation) = 0;
};

class IRenderable {
 public:
  ECS(1024, 4096)
  SCENE_CONTRACT(IRenderable);
  virtual void SetRenderersEnabled(bool enabled) = 0;
};

class IHPBar {
 public:
  SCENE_CONTRACT(IHPBar);
  virtual Engine::Image& GetHealthImage() = 0;
};

class IObstacle {
 public:
  SCENE_CONTRACT(IObstacle);
  virtual UnitMoveType BlockUnits() const = 0;
};

class ISpawnPoint {
 public:
  SCENE_CONTRACT(ISpawnPoint);
};

class ICursor {
 public:
  SCENE_CONTRACT(ICursor);
  virtual Global::UI::CursorType GetCursorType() const = 0;
  virtual void SetCursorType(Global::UI::CursorType type) = 0;
  virtual glm::vec3 GetPosition() const = 0;  // interface pixels from the centre
  virtual void SetPosition(glm::vec3 position) = 0;
  virtual glm::vec3 GetViewportPosition() const = 0;
  virtual void SetViewportPosition(glm::vec3 position) = 0;
};

// A scene component that knows the entity its object stands for.
class IEcsEntity {
 public:
  SCENE_CONTRACT(IEcsEntity);
  // True: the object dies with its entity; false: it goes back to its pool.
  virtual bool IsAutoDestroy() const = 0;
  virtual void SetAutoDestroy(bool autoDestroy) = 0;
  virtual Entity GetEntity() const = 0;
  virtual void SetEntity(Entity entity) = 0;
};

// A component of the game world: shows a floating number for damage done.
class IDamageVisualizer {
 public:
  SAVED(Never)
  SCENE_CONTRACT(IDamageVisualizer);
  virtual void Visualize(glm::vec3 position, float height, int amount, bool isEnemy) = 0;
  virtual void Reset() = 0;
};

// --- Pools of scene objects, by their template

class IPoolObject {
 public:
  SCENE_CONTRACT(IPoolObject);
  virtual void Reset() = 0;  // the object goes back to its pool
};

class IScenoComponentPool {
 public:
  virtual ~IScenoComponentPool() = default;
  virtual SceneObject* TryGetObject() = 0;  // null when the pool is empty: then the caller makes one
  virtual void Pool(Ref<SceneObject> object) = 0;
  virtual SceneObject& GetContainer() = 0;  // under which pooled objects wait
};

// A component of the root world and of the game world, which share one.
class ISceneObjectPool {
 public:
  SAVED(Never)
  virtual ~ISceneObjectPool() = default;
  virtual void RegisterPool(const SceneObject& original, std::shared_ptr<IScenoComponentPool> pool) = 0;
  virtual void UnRegisterPool(const SceneObject& original) = 0;
  virtual std::shared_ptr<IScenoComponentPool> TryGetPool(const SceneObject& original) const = 0;
};

// --- Others

// A manager of one persistent record.
class IPersistenceManager {
 public:
  virtual ~IPersistenceManager() = default;
  virtual void Save(bool immediate) = 0;  // else a little later, together with what comes until then
  virtual void Reset() = 0;
};

// A sound that was started.
class ISoundToken {
 public:
  ECS(64, 4096)
  SAVED(Never)
  virtual ~ISoundToken() = default;
  virtual void Interrupt() = 0;
  virtual void FadeTo(float percent, float seconds, std::function<void()> onComplete) = 0;
};

struct SoundData {
  std::string groupName, variationName;
  bool usePan = false;
};

// A component of the game world, once there is sound: what the units of each class play with their animations.
class IGameSoundsResolver {
 public:
  virtual ~IGameSoundsResolver() = default;
  virtual bool HasContainer(UnitClass unitClass) const = 0;
  virtual void CreateContainer(UnitClass unitClass) = 0;
  virtual void AddSound(UnitClass unitClass, UnitAnimation animation, const SoundData& sound) = 0;
};

// A component of the root world, once there is sound.
class ISoundManager {
 public:
  virtual ~ISoundManager() = default;
  // Null when the group is missing or silent. An empty variation: any of the group's.
  virtual std::shared_ptr<ISoundToken> PlayOneShot(const std::string& group, const std::string& variation, float pan,
                                                   float volume) = 0;
};

}  // namespace Contracts
using namespace Contracts;

}  // namespace Data
