#include "ecs/World.h"

#include <atomic>
#include <map>
#include <mutex>

#include "ecs/Assembly.h"
#include "ecs/ComponentCloner.h"
#include "ecs/EntityContainers.h"
#include "engine/Log.h"
#include "engine/PooledMemory.h"

namespace Norvec {
namespace {

std::vector<const ComponentType*>& registry() {
  static std::vector<const ComponentType*> types;
  return types;
}

std::mutex worldsLock;

// Entities that are being assembled, the one begun last first. Each thread has its own worlds.
struct Assembly {
  Entity entity;  // none once it is gone: its id may be somebody else's by then
  Assembly* outer;
};
thread_local Assembly* assemblies = nullptr;

bool isUnheardOf(const World& world, int entityId) {
  for (const Assembly* assembly = assemblies; assembly; assembly = assembly->outer)
    if (assembly->entity.EntityId == entityId && assembly->entity.WorldId == world.WorldId) return true;
  return false;
}

}  // namespace

ComponentType::ComponentType(const ComponentTraits& traits)
    : ComponentTraits(traits), index(static_cast<int>(registry().size())) {
  if (index == ComponentEnum::CAPACITY) throw Engine::InvalidOperationError("Too many component types");
  registry().push_back(this);
}

void ComponentType::Set(Entity entity, const void* held, bool enabled) const {
  World* world = Detail::writable(entity, *this);
  if (!world) return;
  ComponentPool& pool = world->Pool(*this);
  const int id = entity.EntityId;
  const bool isQuiet = !pool.Has(id) && isUnheardOf(*world, id);  // there is nobody to tell, as most often
  if (!isQuiet) world->BeforeLeaving(pool, id, held);
  const bool added = pool.Claim(id);
  if (!isFlag) Assign(pool.At(pool.SlotOf(id)), held);
  if (!isQuiet) return world->AfterWrite(world->Store(*this), id, added, enabled);
  world->_infos[id].present.Add(index);
  world->_infos[id].enabled.Put(index, enabled);
  if (const auto& store = world->_stores[index]; store && store->previous) world->RememberPrevious(*store, id);
}

void ComponentType::Copy(Entity from, Entity to, bool withProcessing) const {
  ComponentPool& pool = from.GetWorld()->Pool(*this);
  if (pool.denyCopy) return;
  const bool enabled = from.IsEnabled(*this);
  const void* original = pool.At(pool.SlotOf(from.EntityId));
  if (!withProcessing || !pool.copyProcessor) return Set(to, original, enabled);
  const auto processor = pool.copyProcessor;  // it may be replaced meanwhile
  processor->Copy(original, from, to, enabled);
}

void ComponentType::Publish(int16_t worldId, const void* held) const {
  if (messageType) World::Find(worldId)->PublishMessage(messageType(), held);
}

std::shared_ptr<void> ComponentType::MakeCopy(const void* held) const {
  auto& memory = Engine::pooledMemory();
  void* copy = memory.allocate(size);
  construct(copy);
  const auto discard = [this, &memory](void* value) {
    if (destroy) destroy(value);
    memory.deallocate(value, size);
  };
  std::shared_ptr<void> owner(copy, discard, Engine::PoolAllocator<void*>());
  Assign(copy, held);
  return owner;
}

std::span<const ComponentType* const> ComponentType::All() { return registry(); }

int Detail::nextMessageIndex() {
  static std::atomic<int> next = 0;  // a save is read on another thread, which may meet a message first
  return next++;
}

void Detail::throwAbsent(const ComponentType& type, Entity entity) {
  const std::string owner = entity.WorldId == 0 ? "The world" : entity.ToText();
  const std::string_view state = entity.IsDisposed() ? " is gone and" : "";
  throw Engine::InvalidOperationError(fmt::format("{}{} has no component of type {}", owner, state, type.name));
}

static void requireWorld(Entity entity) {
  if (entity.WorldId == 0) throw Engine::InvalidOperationError("Entity was not created from a World");
}

World* Detail::writable(Entity entity, const ComponentType& type) {
  requireWorld(entity);
  if (entity.IsAlive()) return entity.GetWorld();
  Engine::Log::error("{} is gone; its {} stays as it is", entity.ToText(), type.name);
  return nullptr;
}

void FreeIds::Add(int id) {
  const auto word = static_cast<size_t>(id) / 64;
  if (word >= _words.size()) _words.resize(word + 1);
  _words[word] |= uint64_t{1} << (id % 64);
  _first = std::min(_first, word);
  ++_count;
}

int FreeIds::Take() {
  while (!_words[_first]) ++_first;
  uint64_t& word = _words[_first];
  const int id = static_cast<int>(_first) * 64 + std::countr_zero(word);
  word &= word - 1;
  --_count;
  return id;
}

// --- World

// Ids go round, so that those who still have a handle from an earlier world don't meet somebody in the next one.
static int16_t claimWorldId(World* world, World** worlds) {
  static int last = 0;
  const std::scoped_lock guard(worldsLock);
  for (int tries = 0; tries < SHRT_MAX; ++tries) {
    last = last % SHRT_MAX + 1;
    if (worlds[last]) continue;
    worlds[last] = world;
    return static_cast<int16_t>(last);
  }
  throw Engine::InvalidOperationError("Max number of World reached");
}

World::World(int maxCapacity)
    : WorldId(claimWorldId(this, _worlds)),
      MaxCapacity(maxCapacity),
      _versions(1, FREE),
      _infos(1),
      _queryCache(std::make_unique<QueryCache>()),
      _listenersByMakeup(std::make_unique<ListenersByMakeup>()) {
  if (maxCapacity >= 0) return;
  _worlds[WorldId] = nullptr;
  throw Engine::ArgumentError("Argument cannot be negative (maxCapacity)");
}

World::~World() { Dispose(); }

void World::Dispose() {
  if (std::exchange(_isDisposed, true)) return;
  try {
    Publish(WorldDisposedMessage{WorldId});
  } catch (const std::exception& error) {
    Engine::Log::exception(error, "A farewell to a world");
  }
  std::ranges::fill(_versions, FREE);
  _kept.clear();
  _queryCache.reset();
  for (auto& channel : _channels) channel.reset();
  // Last come, first gone: what a component holds may still look at those that were there before it.
  while (!_pooledTypes.empty()) {
    const auto pool = std::move(_pools[_pooledTypes.back()->index]);
    _pooledTypes.pop_back();
  }
  for (auto& store : _stores)
    if (store) store->Forget();
  const std::scoped_lock guard(worldsLock);
  _worlds[WorldId] = nullptr;
}

Entity World::CreateEntity() {
  int id;
  if (!_freeIds.IsEmpty()) {
    id = _freeIds.Take();
  } else if (_lastEntityId == MaxCapacity) {
    throw Engine::InvalidOperationError("Max number of Entity reached");
  } else {
    _versions.push_back(FREE);
    _infos.emplace_back();
    id = ++_lastEntityId;
    _memberships.MakeRoom(id);
  }
  _versions[id] -= FREE;
  _infos[id].isEnabled = true;
  _infos[id].birth = _births++;
  const Entity entity{static_cast<int16_t>(_versions[id]), WorldId, id};
  Announce(entityCreated, id);
  return entity;
}

Entity World::GetEntity(int entityId) const {
  if (entityId < 0 || entityId > _lastEntityId || !IsEntityAlive(entityId)) return {};
  return {static_cast<int16_t>(_versions[entityId]), WorldId, entityId};
}

void World::DisposeEntity(int entityId) {
  if (std::exchange(_infos[entityId].isLeaving, true)) return;  // a handler of the announcement disposes it again
  try {
    Announce(entityDisposing, entityId);
  } catch (...) {
    FreeEntity(entityId);  // it goes all the same
    throw;
  }
  FreeEntity(entityId);
}

void World::FreeEntity(int entityId) {
  if (!IsEntityAlive(entityId)) return;  // the whole world went during the announcement
  const ComponentEnum present = _infos[entityId].present;
  _infos[entityId] = {};
  _versions[entityId] = static_cast<uint16_t>(_versions[entityId] + 1) + FREE;
  present.ForEach([&](int type) {
    _pools[type]->Drop(entityId);
    if (const auto& store = _stores[type]; store && store->previous) store->previous->Drop(entityId);
  });
  for (Assembly* assembly = assemblies; assembly; assembly = assembly->outer)
    if (assembly->entity.EntityId == entityId && assembly->entity.WorldId == WorldId) assembly->entity = {};
  _freeIds.Add(entityId);
}

void World::SortByAge(std::span<Entity> entities) const {
  std::ranges::sort(entities, {}, [this](Entity entity) { return _infos[entity.EntityId].birth; });
}

void World::LineUp() {
  for (int number = 0; number < _memberships.Count(); ++number)
    if (EntityContainer* container = _memberships.Find(number)) container->LineUp();
}

EntityQueryBuilder World::GetEntities() { return EntityQueryBuilder(*this, true); }
EntityQueryBuilder World::GetDisabledEntities() { return EntityQueryBuilder(*this, false); }

ComponentStore& World::Store(const ComponentType& type) {
  auto& store = _stores[type.index];
  if (!store) store = std::make_unique<ComponentStore>(type);
  return *store;
}

ComponentPool& World::Pool(const ComponentType& type) {
  auto& pool = _pools[type.index];
  if (!pool) {
    pool = std::make_unique<ComponentPool>(type, MaxCapacity == INT_MAX ? INT_MAX : MaxCapacity + 1);
    _pooledTypes.push_back(&type);
  }
  return *pool;
}

ComponentPool& World::PreviousPool(const ComponentType& type) {
  ComponentStore& store = Store(type);
  if (!store.previous) {
    store.previous = std::make_unique<ComponentPool>(type, INT_MAX);
    for (int id = 0; id <= LastEntityId(); ++id) RememberPrevious(store, id);
  }
  return *store.previous;
}

namespace {

// Tells one listener after the other. Whoever fails doesn't keep the others from hearing.
class Telling {
 public:
  template <class Listener>
  void operator()(const Listener& listener) {
    try {
      listener();
    } catch (...) {
      if (!_failure) _failure = std::current_exception();
    }
  }
  void End() const {
    if (_failure) std::rethrow_exception(_failure);
  }

 private:
  std::exception_ptr _failure;
};

// Asks the concerned ones of 64 containers: whether the entity leaves (`exits`), or enters.
void askContainers(World& world, int index, uint64_t exits, uint64_t concerned, int entityId, Telling& tell) {
  const Memberships& memberships = world.GetMemberships();
  for (uint64_t rest = concerned; rest; rest &= rest - 1) {
    const int bit = std::countr_zero(rest), number = index * 64 + bit;
    EntityContainer* container = memberships.Find(number);
    if (!container) continue;  // it went while the others were told
    if (exits >> bit & 1) {
      tell([&] { container->MayLeave(entityId); });
    } else if (memberships.LetsPass(number, world.Enabled(entityId))) {
      tell([&] { container->MayEnter(entityId); });
    }
  }
}

// Most often none of the 64 is concerned.
inline void tellContainers(World& world, const ConcernedContainers::Word& word, int entityId, Telling& tell) {
  const uint64_t members = world.GetMemberships().WordOf(entityId, word.index);
  const uint64_t exits = word.exit & members, concerned = exits | (word.entry & ~members);
  if (concerned) askContainers(world, word.index, exits, concerned, entityId, tell);
}

}  // namespace

// Who is told of a new entity follows from its components, and most are made like many before them.
class World::ListenersByMakeup {
 public:
  struct Listeners {
    std::vector<ConcernedContainers::Word> containers;
    std::vector<const Notice*> notices;  // in the order of their types
  };

  // To be kept while they are told: one of them may bring new containers.
  std::shared_ptr<const Listeners> Find(World& world, int entityId) {
    const Makeup makeup{world.Present(entityId), world.Enabled(entityId)};
    std::shared_ptr<const Listeners>& found = _known[makeup];
    if (!found) found = std::make_shared<const Listeners>(Gather(world, makeup));
    return found;
  }
  void Clear() { _known.clear(); }

 private:
  struct Makeup {
    ComponentEnum present, enabled;
    bool operator==(const Makeup&) const = default;
  };
  struct MakeupHash {
    size_t operator()(const Makeup& makeup) const {
      size_t hash = 0;
      for (const ComponentEnum* types : {&makeup.present, &makeup.enabled})
        for (const uint64_t word : types->Words()) hash = (hash ^ word) * 0x9e3779b97f4a7c15u ^ hash >> 32;
      return hash;
    }
  };

  static Listeners Gather(World& world, const Makeup& makeup);

  std::unordered_map<Makeup, std::shared_ptr<const Listeners>, MakeupHash> _known;
};

World::ListenersByMakeup::Listeners World::ListenersByMakeup::Gather(World& world, const Makeup& makeup) {
  Listeners listeners;
  makeup.present.ForEach([&](int type) {
    const ComponentStore& store = world.Store(ComponentType::At(type));
    listeners.notices.push_back(&store.added);
    if (!makeup.enabled.Has(type)) listeners.notices.push_back(&store.disabled);
  });
  std::map<int, ConcernedContainers::Word> concerned;
  for (const Notice* notice : listeners.notices)
    for (const auto& word : notice->containers.Words()) {
      auto& all = concerned.try_emplace(word.index, ConcernedContainers::Word{word.index}).first->second;
      all.entry |= word.entry;
      all.exit |= word.exit;
    }
  for (auto& [index, word] : concerned) {
    for (uint64_t rest = word.entry; rest; rest &= rest - 1) {
      const int bit = std::countr_zero(rest);
      if (!world.GetMemberships().LetsPass(index * 64 + bit, makeup.enabled)) word.entry &= ~(uint64_t{1} << bit);
    }
    if (word.entry | word.exit) listeners.containers.push_back(word);
  }
  return listeners;
}

void World::ContainersChanged() { _listenersByMakeup->Clear(); }

void World::AfterAssembly(int entityId) {
  const auto listeners = _listenersByMakeup->Find(*this, entityId);
  Telling tell;
  for (const auto& word : listeners->containers) tellContainers(*this, word, entityId, tell);
  for (const Notice* notice : listeners->notices)
    if (notice->handlers.IsHeard()) tell([&] { notice->handlers(entityId); });
  tell.End();
}

Entity assemble(Entity entity, Engine::FunctionRef<void(Entity)> build) {
  if (!entity.IsAlive() || !entity.GetWorld()->Present(entity.EntityId).IsEmpty() ||
      isUnheardOf(*entity.GetWorld(), entity.EntityId)) {
    build(entity);
    return entity;
  }
  Telling tell;
  {
    Assembly assembly{entity, assemblies};
    assemblies = &assembly;
    tell([&] { build(entity); });
    assemblies = assembly.outer;
  }
  if (entity.IsAlive()) tell([&] { entity.GetWorld()->AfterAssembly(entity.EntityId); });
  tell.End();
  return entity;
}

void World::Announce(const Notice& notice, int entityId) {
  if (assemblies && &notice != &entityDisposing && isUnheardOf(*this, entityId)) return;
  Telling tell;
  int last = -1;
  for (size_t i = 0; i < notice.containers.Words().size(); ++i) {
    const ConcernedContainers::Word word = notice.containers.Words()[i];
    if (word.index <= last) continue;  // a container that was made meanwhile has moved it up
    last = word.index;
    tellContainers(*this, word, entityId, tell);
  }
  if (notice.handlers.IsHeard()) tell([&] { notice.handlers(entityId); });
  tell.End();
}

void World::RememberPrevious(ComponentStore& store, int entityId) {
  ComponentPool* pool = FindPool(store.type);
  if (!store.previous || !pool || !pool->Has(entityId)) return;
  store.previous->Claim(entityId);
  store.type.Assign(store.previous->At(store.previous->SlotOf(entityId)), pool->At(pool->SlotOf(entityId)));
}

void World::AfterWrite(ComponentStore& store, int entityId, bool added, bool enabled) {
  const int type = store.type.index;
  const Entity entity = GetEntity(entityId);
  _infos[entityId].present.Add(type);
  if (added) {
    _infos[entityId].enabled.Put(type, enabled);
    Announce(store.added, entityId);
    if (!enabled) Announce(store.disabled, entityId);
  } else if (enabled) {
    Announce(store.changed, entityId);
    if (!_infos[entityId].enabled.Has(type)) entity.Enable(store.type);
  } else {
    entity.Disable(store.type);
    Announce(store.changed, entityId);
  }
  if (entity.IsAlive()) RememberPrevious(store, entityId);
}

void World::BeforeLeaving(ComponentPool& pool, int entityId, const void* next) const {
  if (!watchedValues.Has(pool.type.index) || !pool.Has(entityId) || pool.IsShared(entityId)) return;
  valueLeaving(pool.type, pool.At(pool.SlotOf(entityId)), next);
}

void World::AfterWorldWrite(ComponentStore& store, bool added) {
  added ? store.worldAdded() : store.worldChanged();
  RememberPrevious(store, 0);
}

bool World::Has(const ComponentType& type) const {
  const ComponentPool* pool = FindPool(type);
  return pool && pool->Has(0);
}

void* World::Get(const ComponentType& type) const {
  ComponentPool* pool = FindPool(type);
  return pool && pool->Has(0) ? pool->At(pool->SlotOf(0)) : nullptr;
}

void World::Set(const ComponentType& type, const void* held) {
  ComponentPool& pool = Pool(type);
  BeforeLeaving(pool, 0, held);
  const bool added = pool.Claim(0);
  type.Assign(pool.At(pool.SlotOf(0)), held);
  AfterWorldWrite(Store(type), added);
}

void World::Remove(const ComponentType& type) {
  if (!Has(type)) return;
  BeforeLeaving(Pool(type), 0, nullptr);
  Pool(type).Drop(0);
  ComponentStore& store = Store(type);
  store.worldRemoved();
  if (store.previous) store.previous->Drop(0);
}

void World::NotifyChanged(const ComponentType& type) {
  if (!Has(type))
    throw Engine::InvalidOperationError(fmt::format("World does not have a component of type {}", type.name));
  AfterWorldWrite(Store(type), false);
}

bool World::SetMaxCapacity(const ComponentType& type, int capacity) {
  if (capacity < 0) throw Engine::ArgumentError("Argument cannot be negative (maxCapacity)");
  return Pool(type).SetMaxCapacity(capacity, MaxCapacity == INT_MAX ? INT_MAX : MaxCapacity + 1);
}

Subscription World::SubscribeEntityDisposed(std::function<void(Entity)> handler) {
  return Engine::join(entityDisposing.Subscribe([this, handler](int id) { handler(GetEntity(id)); }),
                      Subscribe<WorldDisposedMessage>([this, handler](const auto&) { ForEachEntity(handler); }));
}

Subscription World::SubscribeWorldDisposed(std::function<void(World&)> handler) {
  return Subscribe<WorldDisposedMessage>([this, handler = std::move(handler)](const auto&) { handler(*this); });
}

// --- Entity

std::strong_ordering Entity::operator<=>(const Entity& other) const {
  return std::tie(WorldId, EntityId, Version) <=> std::tie(other.WorldId, other.EntityId, other.Version);
}

std::string Entity::ToText() const { return fmt::format("Entity {}:{}.{}", WorldId, EntityId, Version); }

bool Entity::IsEnabled() const { return IsAlive() && GetWorld()->IsEntityEnabled(EntityId); }

void Entity::Enable() const {
  if (!IsAlive() || IsEnabled()) return;
  World& world = *GetWorld();
  world._infos[EntityId].isEnabled = true;
  world.Announce(world.entityEnabled, EntityId);
}

void Entity::Disable() const {
  if (!IsEnabled()) return;
  World& world = *GetWorld();
  world._infos[EntityId].isEnabled = false;
  world.Announce(world.entityDisabled, EntityId);
}

void Entity::Dispose() const {
  if (IsAlive()) GetWorld()->DisposeEntity(EntityId);
}

void* Entity::Get(const ComponentType& type) const {
  if (!Has(type)) return nullptr;
  ComponentPool& pool = GetWorld()->Pool(type);
  return pool.At(pool.SlotOf(EntityId));
}

void Entity::Remove(const ComponentType& type) const {
  if (!Has(type)) return;
  World& world = *GetWorld();
  ComponentStore& store = world.Store(type);
  world.BeforeLeaving(world.Pool(type), EntityId, nullptr);
  world._infos[EntityId].present.Remove(type.index);
  world._infos[EntityId].enabled.Remove(type.index);
  world.Pool(type).Drop(EntityId);
  world.Announce(store.removed, EntityId);
  if (store.previous && !world.Present(EntityId).Has(type.index)) store.previous->Drop(EntityId);
}

void Entity::Enable(const ComponentType& type) const {
  requireWorld(*this);
  if (!Has(type) || IsEnabled(type)) return;
  World& world = *GetWorld();
  world._infos[EntityId].enabled.Add(type.index);
  world.Announce(world.Store(type).enabled, EntityId);
}

void Entity::Disable(const ComponentType& type) const {
  requireWorld(*this);
  if (!IsEnabled(type)) return;
  World& world = *GetWorld();
  world._infos[EntityId].enabled.Remove(type.index);
  world.Announce(world.Store(type).disabled, EntityId);
}

void Entity::NotifyChanged(const ComponentType& type) const {
  World* world = Detail::writable(*this, type);
  if (!world) return;
  ComponentStore& store = world->Store(type);
  world->Announce(store.changed, EntityId);
  if (IsAlive()) world->RememberPrevious(store, EntityId);
}

void Entity::SetSameAs(const ComponentType& type, Entity reference) const {
  World* world = Detail::writable(*this, type);
  if (!world) return;
  if (reference.WorldId != WorldId)
    throw Engine::InvalidOperationError("Reference Entity comes from a different World");
  if (!reference.Has(type))
    throw Engine::InvalidOperationError(
        fmt::format("Reference Entity does not have a component of type {}", type.name));
  const bool added = world->Pool(type).Share(EntityId, reference.EntityId);
  world->AfterWrite(world->Store(type), EntityId, added, true);
}

void Entity::SetSameAsWorld(const ComponentType& type) const {
  World* world = Detail::writable(*this, type);
  if (!world) return;
  if (!world->Has(type))
    throw Engine::InvalidOperationError(fmt::format("World does not have a component of type {}", type.name));
  const bool added = world->Pool(type).Share(EntityId, 0);
  world->AfterWrite(world->Store(type), EntityId, added, true);
}

Entity Entity::CopyTo(World& world, ComponentCloner& cloner) const {
  requireWorld(*this);
  if (world.WorldId != WorldId)
    throw Engine::InvalidOperationError("An entity can only be copied within its own World");
  const Entity copy = world.CreateEntity();
  if (!IsEnabled()) copy.Disable();
  try {
    cloner.Clone(*this, copy);
  } catch (...) {
    copy.Dispose();
    throw;
  }
  return copy;
}

Subscription World::SubscribeMessage(int messageType, std::function<void(const void*)> handler) {
  const auto index = static_cast<size_t>(messageType);
  if (index >= _channels.size()) _channels.resize(index + 1);
  auto& channel = _channels[index];
  if (!channel) channel = std::make_shared<Engine::Event<const void*>>();
  return channel->Subscribe(std::move(handler));
}

void World::PublishMessage(int messageType, const void* message) const {
  const auto index = static_cast<size_t>(messageType);
  if (index >= _channels.size()) return;
  if (const auto channel = _channels[index]) (*channel)(message);
}

}  // namespace Norvec
