#pragma once
// A world of entities and components, and the bus on which its changes and the game's own messages travel.
//
// Every change is announced at once, inside the call that makes it, to listeners in the order in which they subscribed:
//   a new component        added (then disabled, if written so)
//   a component written    changed, then enabled if it was disabled; the old value is forgotten last
//   an entity disposed     disposing, with all data intact; then it is gone
//   the world disposed     WorldDisposedMessage, with all data intact
// A disabled component keeps its value and counts as absent for queries. A world is used by one thread at a time.

#include <climits>
#include <memory>
#include <vector>

#include "ecs/ComponentPool.h"
#include "ecs/Entity.h"
#include "engine/Errors.h"
#include "engine/Event.h"

namespace Norvec {

class EntityQueryBuilder;
class QueryCache;

using Engine::Subscription;

struct WorldDisposedMessage {
  int16_t WorldId;
};
struct EntityCreatedMessage {
  int EntityId;
};

// Who listens to one component type of a world. The events carry the entity's id.
struct ComponentStore {
  explicit ComponentStore(const ComponentType& storeType) : type(storeType) {}

  const ComponentType& type;
  Engine::Event<int> added, changed, removed, enabled, disabled;
  Engine::Event<> worldAdded, worldChanged, worldRemoved;
  std::unique_ptr<ComponentPool> previous;  // values as of the last notice, once somebody needs them
};

class World {
 public:
  explicit World(int maxCapacity = INT_MAX);
  ~World();
  World(const World&) = delete;
  World& operator=(const World&) = delete;

  const int16_t WorldId;
  const int MaxCapacity;  // the highest entity id

  // The living world of an id, or null.
  static World* Find(int16_t worldId) { return _worlds[static_cast<uint16_t>(worldId)]; }

  Entity CreateEntity();
  int LastEntityId() const { return _lastEntityId; }
  // The living entity of an id, or the empty handle.
  Entity GetEntity(int entityId) const;
  // Calls `visit(entity)` for every living entity in the order of ids; those made meanwhile are left out.
  template <class Visit>
  void ForEachEntity(Visit&& visit) const;

  // Descriptions of enabled, and of disabled entities, from which live containers are made.
  EntityQueryBuilder GetEntities();
  EntityQueryBuilder GetDisabledEntities();
  QueryCache& GetQueryCache() { return *_queryCache; }

  // Components of the world itself.
  template <class T>
  void Set(const T& value = {}) requires isPlain<T>;
  template <class T>
  void Set(Held<T> holder) requires(!isPlain<T>);
  template <class T>
  bool Has() const;
  template <class T>
  T& Get() const;
  template <class T>
  T* TryGet() const;
  template <class T>
  Held<T>& GetHolder() const;
  template <class T>
  void Remove();
  template <class T>
  void NotifyChanged();

  // The same by run-time type. `held` points to a Held<T>.
  bool Has(const ComponentType& type) const;
  void* Get(const ComponentType& type) const;  // null when absent
  void Set(const ComponentType& type, const void* held);
  void Remove(const ComponentType& type);
  void NotifyChanged(const ComponentType& type);
  bool SetMaxCapacity(const ComponentType& type, int capacity);

  // Setting 1 makes a type a singleton. True when the capacity now is the one asked for.
  template <class T>
  bool SetMaxCapacity(int capacity);
  template <class T>
  void SetCopyProcessor(std::shared_ptr<IComponentCopyProcessor<T>> processor);
  template <class T>
  std::shared_ptr<IComponentCopyProcessor<T>> GetCopyProcessor() const;
  template <class T>
  void SetCopyEnabled(bool enabled);

  template <class M>
  [[nodiscard]] Subscription Subscribe(std::function<void(const M&)> handler);
  template <class M>
  void Publish(const M& message) const;

  // Holds a subscription for as long as the world lives.
  void Keep(Subscription subscription) { _kept.push_back(std::move(subscription)); }

  // Handlers with values. The old value is the default one unless the type tracks previous values.
  [[nodiscard]] Subscription SubscribeEntityDisposed(std::function<void(Entity)> handler);
  template <class T>
  [[nodiscard]] Subscription SubscribeEntityComponentAdded(std::function<void(Entity, T&)> handler);
  template <class T>
  [[nodiscard]] Subscription SubscribeEntityComponentChanged(
      std::function<void(Entity, const T& before, T& now)> handler) requires isPlain<T>;
  // Also called for each holder when its entity or the world is disposed.
  template <class T>
  [[nodiscard]] Subscription SubscribeEntityComponentRemoved(
      std::function<void(Entity, const T&)> handler) requires isPlain<T>;
  template <class T>
  [[nodiscard]] Subscription SubscribeWorldComponentAdded(std::function<void(World&, T&)> handler);
  template <class T>
  [[nodiscard]] Subscription SubscribeWorldComponentChanged(
      std::function<void(World&, const T& before, T& now)> handler) requires isPlain<T>;
  template <class T>
  [[nodiscard]] Subscription SubscribeWorldComponentRemoved(
      std::function<void(World&, const T&)> handler) requires isPlain<T>;
  [[nodiscard]] Subscription SubscribeWorldDisposed(std::function<void(World&)> handler);

  // Announces the end, then drops everything. The destructor does it too.
  void Dispose();

  // For the library's own use and for whoever works with run-time types.
  Engine::Event<int> entityCreated, entityEnabled, entityDisabled, entityDisposing;
  ComponentStore& Store(const ComponentType& type);
  ComponentPool& Pool(const ComponentType& type);
  // Null before the first write.
  ComponentPool* FindPool(const ComponentType& type) const { return _pools[type.index].get(); }
  ComponentPool& PreviousPool(const ComponentType& type);
  // The world's component types in the order of their first write.
  std::span<const ComponentType* const> PooledTypes() const { return _pooledTypes; }
  const ComponentEnum& Present(int entityId) const { return _infos[entityId].present; }
  const ComponentEnum& Enabled(int entityId) const { return _infos[entityId].enabled; }
  bool IsEntityAlive(int entityId) const { return _versions[entityId] < FREE; }
  bool IsEntityEnabled(int entityId) const { return _infos[entityId].isEnabled; }
  // While its end is being announced: its data is intact, but no container takes it in any more.
  bool IsEntityLeaving(int entityId) const { return _infos[entityId].isLeaving; }
  void AfterWrite(ComponentStore& store, int entityId, bool added, bool enabled);
  void AfterWorldWrite(ComponentStore& store, bool added);
  [[nodiscard]] Subscription SubscribeMessage(int messageType, std::function<void(const void*)> handler);
  void PublishMessage(int messageType, const void* message) const;

 private:
  friend struct Entity;

  struct EntityInfo {
    bool isEnabled = false;
    bool isLeaving = false;
    ComponentEnum present;
    ComponentEnum enabled;
  };

  static constexpr int FREE = 1 << 16;

  bool IsAlive(Entity entity) const {
    return static_cast<unsigned>(entity.EntityId) <= static_cast<unsigned>(_lastEntityId) &&
           _versions[entity.EntityId] == static_cast<uint16_t>(entity.Version);
  }
  void RememberPrevious(ComponentStore& store, int entityId);
  void DisposeEntity(int entityId);

  static inline World* _worlds[1 << 16] = {};  // by whatever a handle may carry

  int _lastEntityId = 0;
  std::vector<int> _versions;      // by entity id, unsigned; that of an unused id is raised by FREE
  std::vector<EntityInfo> _infos;  // by entity id
  std::vector<int> _freeIds;       // last released first
  std::array<std::unique_ptr<ComponentPool>, ComponentEnum::CAPACITY> _pools;
  std::array<std::unique_ptr<ComponentStore>, ComponentEnum::CAPACITY> _stores;
  std::vector<const ComponentType*> _pooledTypes;
  std::vector<std::shared_ptr<Engine::Event<const void*>>> _channels;  // by message type
  std::vector<Subscription> _kept;
  std::unique_ptr<QueryCache> _queryCache;
  bool _isDisposed = false;
};

// ---------------------------------------------------------------------------------------------------------------------

namespace Detail {

[[noreturn]] void throwAbsent(const ComponentType& type);
// The entity's world when it may be written to. A dead entity is logged and gives null; no world at all is an error.
World* writable(Entity entity, const ComponentType& type);

template <class T>
T& read(Held<T>& held) {
  if constexpr (isPlain<T>) {
    return held;
  } else {
    return *held;
  }
}

template <class T>
ComponentPoolOf<T>* poolOf(const World* world) {
  return world ? static_cast<ComponentPoolOf<T>*>(world->FindPool(typeOf<T>())) : nullptr;
}

template <class T>
void write(Entity entity, Held<T> value, bool enabled) {
  World* world = writable(entity, typeOf<T>());
  if (!world) return;
  auto& pool = static_cast<ComponentPoolOf<T>&>(world->Pool(typeOf<T>()));
  const bool added = pool.Claim(entity.EntityId);
  if constexpr (!isFlagType<T>) pool.Value(pool.SlotOf(entity.EntityId)) = std::move(value);
  world->AfterWrite(world->Store(typeOf<T>()), entity.EntityId, added, enabled);
}

}  // namespace Detail

template <class T>
class ComponentTypeOf final : public ComponentType {
 public:
  ComponentTypeOf()
      : ComponentType(Engine::typeName<T>, Setup(), isFlagType<T>, std::is_trivially_copyable_v<Held<T>>, IsSaved(),
                      &Engine::valueType<Held<T>>) {}

  std::unique_ptr<ComponentPool> MakePool(int maxCapacity) const override {
    auto pool = std::make_unique<ComponentPoolOf<T>>(*this, maxCapacity);
    if constexpr (requires(const T& value) {
                    { value.Clone() } -> std::same_as<T>;
                  })
      pool->copyProcessor = std::make_shared<CloningProcessor>();
    return pool;
  }
  void Set(Entity entity, const void* held, bool enabled) const override {
    Detail::write<T>(entity, *static_cast<const Held<T>*>(held), enabled);
  }
  void Copy(Entity from, Entity to, bool withProcessing) const override {
    auto& pool = *Detail::poolOf<T>(from.GetWorld());
    if (pool.denyCopy) return;
    const bool enabled = from.IsEnabled(*this);
    const auto processor = withProcessing ? pool.copyProcessor : nullptr;
    const Held<T>& original = pool.Value(pool.SlotOf(from.EntityId));
    Detail::write<T>(to, processor ? processor->Copy(original) : original, enabled);
    if (processor) processor->PostProcessing(from, to, enabled);
  }
  void Publish(int16_t worldId, const void* held) const override {
    if constexpr (isPlain<T>) World::Find(worldId)->Publish<T>(*static_cast<const T*>(held));
  }

 private:
  static constexpr EcsSetup Setup() {
    if constexpr (requires { T::ecsSetup; }) {
      return T::ecsSetup;
    } else {
      return {};
    }
  }

  static constexpr bool IsSaved() {
    if constexpr (requires { T::savedAs; }) {
      return T::savedAs.form != Engine::SavedAs::Never;
    } else {
      return true;
    }
  }

  // Types with a `Clone()` of their own hold something that copies must not share.
  struct CloningProcessor final : IComponentCopyProcessor<T> {
    Held<T> Copy(const Held<T>& component) override {
      if constexpr (requires { component.Clone(); }) {
        return component.Clone();
      } else {
        return component;
      }
    }
    void PostProcessing(Entity, Entity, bool) override {}
  };
};

template <class T>
const ComponentTypeOf<T> ComponentManager<T>::type;

template <class T>
const ComponentType& typeOf() {
  return ComponentManager<T>::type;
}

inline World* Entity::GetWorld() const { return World::Find(WorldId); }

inline bool Entity::IsAlive() const {
  const World* world = GetWorld();
  return world && world->IsAlive(*this);
}

template <class T>
void Entity::Set(const T& value) const requires isPlain<T> {
  Detail::write<T>(*this, value, true);
}
template <class T>
void Entity::Set() const {
  Detail::write<T>(*this, Held<T>{}, true);
}
template <class T>
void Entity::Set(Held<T> holder) const requires(!isPlain<T>) {
  Detail::write<T>(*this, std::move(holder), true);
}
template <class T>
void Entity::SetDisabled(const T& value) const requires isPlain<T> {
  Detail::write<T>(*this, value, false);
}
template <class T>
void Entity::SetSameAs(Entity reference) const {
  SetSameAs(typeOf<T>(), reference);
}
template <class T>
void Entity::Remove() const {
  Remove(typeOf<T>());
}
template <class T>
bool Entity::Has() const {
  return Has(typeOf<T>());
}
template <class T>
Held<T>& Entity::GetHolder() const {
  auto* pool = IsAlive() ? Detail::poolOf<T>(GetWorld()) : nullptr;
  const int slot = pool ? pool->SlotOf(EntityId) : ComponentPool::NO_SLOT;
  if (slot == ComponentPool::NO_SLOT) Detail::throwAbsent(typeOf<T>());
  return pool->Value(slot);
}
template <class T>
T& Entity::Get() const {
  return Detail::read<T>(GetHolder<T>());
}
template <class T>
T* Entity::TryGet() const {
  return Has<T>() ? &Get<T>() : nullptr;
}
template <class T>
bool Entity::IsEnabled() const {
  return IsEnabled(typeOf<T>());
}
template <class T>
void Entity::Enable() const {
  Enable(typeOf<T>());
}
template <class T>
void Entity::Disable() const {
  Disable(typeOf<T>());
}
template <class T>
void Entity::NotifyChanged() const {
  NotifyChanged(typeOf<T>());
}

template <class Visit>
void World::ForEachEntity(Visit&& visit) const {
  const int last = LastEntityId();
  for (int id = 1; id <= last; ++id)
    if (const Entity entity = GetEntity(id)) visit(entity);
}

template <class T>
void World::Set(const T& value) requires isPlain<T> {
  auto& pool = static_cast<ComponentPoolOf<T>&>(Pool(typeOf<T>()));
  const bool added = pool.Claim(0);
  if constexpr (!isFlagType<T>) pool.Value(pool.SlotOf(0)) = value;
  AfterWorldWrite(Store(typeOf<T>()), added);
}
template <class T>
void World::Set(Held<T> holder) requires(!isPlain<T>) {
  auto& pool = static_cast<ComponentPoolOf<T>&>(Pool(typeOf<T>()));
  const bool added = pool.Claim(0);
  pool.Value(pool.SlotOf(0)) = std::move(holder);
  AfterWorldWrite(Store(typeOf<T>()), added);
}
template <class T>
bool World::Has() const {
  return Has(typeOf<T>());
}
template <class T>
Held<T>& World::GetHolder() const {
  if (!Has<T>()) Detail::throwAbsent(typeOf<T>());
  auto* pool = Detail::poolOf<T>(this);
  return pool->Value(pool->SlotOf(0));
}
template <class T>
T& World::Get() const {
  return Detail::read<T>(GetHolder<T>());
}
template <class T>
T* World::TryGet() const {
  return Has<T>() ? &Get<T>() : nullptr;
}
template <class T>
void World::Remove() {
  Remove(typeOf<T>());
}
template <class T>
void World::NotifyChanged() {
  NotifyChanged(typeOf<T>());
}
template <class T>
void Entity::SetSameAsWorld() const {
  SetSameAsWorld(typeOf<T>());
}

template <class T>
bool World::SetMaxCapacity(int capacity) {
  return SetMaxCapacity(typeOf<T>(), capacity);
}
template <class T>
void World::SetCopyProcessor(std::shared_ptr<IComponentCopyProcessor<T>> processor) {
  static_cast<ComponentPoolOf<T>&>(Pool(typeOf<T>())).copyProcessor = std::move(processor);
}
template <class T>
std::shared_ptr<IComponentCopyProcessor<T>> World::GetCopyProcessor() const {
  const auto* pool = Detail::poolOf<T>(this);
  return pool ? pool->copyProcessor : nullptr;
}
template <class T>
void World::SetCopyEnabled(bool enabled) {
  if (auto* pool = Detail::poolOf<T>(this)) pool->denyCopy = !enabled;
}

namespace Detail {

int nextMessageIndex();
template <class M>
struct MessageType {
  static inline const int index = nextMessageIndex();
};

}  // namespace Detail

template <class M>
Subscription World::Subscribe(std::function<void(const M&)> handler) {
  return SubscribeMessage(Detail::MessageType<M>::index, [handler = std::move(handler)](const void* message) {
    handler(*static_cast<const M*>(message));
  });
}
template <class M>
void World::Publish(const M& message) const {
  PublishMessage(Detail::MessageType<M>::index, &message);
}

namespace Detail {

// The value a component had at the last notice; the default one for types that don't track it.
template <class T>
T previousValue(const ComponentStore& store, int entityId) {
  auto* pool = static_cast<ComponentPoolOf<T>*>(store.previous.get());
  const int slot = pool ? pool->SlotOf(entityId) : ComponentPool::NO_SLOT;
  return slot == ComponentPool::NO_SLOT ? T{} : pool->Value(slot);
}

template <class T>
ComponentStore& trackedStore(World& world) {
  if (typeOf<T>().setup.previousTracking) world.PreviousPool(typeOf<T>());
  return world.Store(typeOf<T>());
}

}  // namespace Detail

template <class T>
Subscription World::SubscribeEntityComponentAdded(std::function<void(Entity, T&)> handler) {
  return Store(typeOf<T>()).added.Subscribe([this, handler = std::move(handler)](int id) {
    const Entity entity = GetEntity(id);
    handler(entity, entity.Get<T>());
  });
}
template <class T>
Subscription World::SubscribeEntityComponentChanged(
    std::function<void(Entity, const T&, T&)> handler) requires isPlain<T> {
  ComponentStore& store = Detail::trackedStore<T>(*this);
  return store.changed.Subscribe([this, &store, handler = std::move(handler)](int id) {
    const Entity entity = GetEntity(id);
    if (T* now = entity.TryGet<T>()) handler(entity, Detail::previousValue<T>(store, id), *now);
  });
}
template <class T>
Subscription World::SubscribeEntityComponentRemoved(std::function<void(Entity, const T&)> handler) requires isPlain<T> {
  ComponentStore& store = Detail::trackedStore<T>(*this);
  return Engine::join(store.removed.Subscribe([this, &store, handler](int id) {
    handler(GetEntity(id), Detail::previousValue<T>(store, id));
  }),
                      entityDisposing.Subscribe([this, handler](int id) {
                        const Entity entity = GetEntity(id);
                        if (const T* value = entity.TryGet<T>()) handler(entity, *value);
                      }),
                      Subscribe<WorldDisposedMessage>([this, handler](const auto&) {
                        ForEachEntity([&](Entity entity) {
                          if (const T* value = entity.TryGet<T>()) handler(entity, *value);
                        });
                      }));
}
template <class T>
Subscription World::SubscribeWorldComponentAdded(std::function<void(World&, T&)> handler) {
  return Store(typeOf<T>()).worldAdded.Subscribe([this, handler = std::move(handler)] { handler(*this, Get<T>()); });
}
template <class T>
Subscription World::SubscribeWorldComponentChanged(
    std::function<void(World&, const T&, T&)> handler) requires isPlain<T> {
  ComponentStore& store = Detail::trackedStore<T>(*this);
  return store.worldChanged.Subscribe(
      [this, &store, handler = std::move(handler)] { handler(*this, Detail::previousValue<T>(store, 0), Get<T>()); });
}
template <class T>
Subscription World::SubscribeWorldComponentRemoved(std::function<void(World&, const T&)> handler) requires isPlain<T> {
  ComponentStore& store = Detail::trackedStore<T>(*this);
  return Engine::join(
      store.worldRemoved.Subscribe([this, &store, handler] { handler(*this, Detail::previousValue<T>(store, 0)); }),
      Subscribe<WorldDisposedMessage>([this, handler](const auto&) {
        if (const T* value = TryGet<T>()) handler(*this, *value);
      }));
}

}  // namespace Norvec
