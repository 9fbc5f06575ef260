#pragma once
// Live containers of entities: a set, sets keyed by the value of a component, a set sorted by one. They follow their
// world inside the change that concerns them. Their spans lie in their own arrays: whoever changes the world while
// walking one copies it first (`copyOf`), or records the changes. Members keep their order of arrival until one leaves,
// whose place the last member takes.

#include <span>
#include <typeindex>

#include "ecs/EntityQuery.h"
#include "ecs/ListPool.h"

namespace Norvec {

// Everything with a hierarchy is made by one call that constructs and then runs `Init()`, which may call overrides.
template <class T, class... A>
std::unique_ptr<T> Make(A&&... arguments) {
  auto made = std::make_unique<T>(std::forward<A>(arguments)...);
  made->Init();
  return made;
}

// For walks that change the world: `for (const Entity skill : copyOf(skills[{unit}])) skill.Set<Disposing>();`
inline auto copyOf(std::span<const Entity> entities) { return Core::ListPool<Entity>::Claim(entities); }

class EntityContainer {
 public:
  explicit EntityContainer(const EntityQueryBuilder& query);
  virtual ~EntityContainer();
  EntityContainer(const EntityContainer&) = delete;
  EntityContainer& operator=(const EntityContainer&) = delete;

  // Subscribes and takes in the entities that match already.
  void Init();

  World& GetWorld() const { return *_world; }
  bool IsReactive() const { return _isReactive; }
  bool Contains(Entity entity) const {
    return entity.WorldId == _worldId && entity.IsAlive() && IsMember(entity.EntityId);
  }
  // Empties a reactive container, without events; does nothing to others.
  void Complete() {
    if (_isReactive) Clear();
  }

  // Members stand as if they had come in the order of their age. See World::LineUp.
  virtual void LineUp() = 0;

  Engine::Event<Entity> EntityAdded, EntityRemoved;

  // The world calls these after a change. An earlier listener may have changed the entity once more, so what it has now
  // decides, and not the change.
  void MayEnter(int entityId);
  void MayLeave(int entityId);

 protected:
  virtual void Put(Entity newcomer) = 0;
  virtual Entity Take(int entityId) = 0;  // of a member
  virtual void Clear() = 0;
  virtual void Changed(Entity) {}  // a member's key may have a new value
  virtual const ComponentType* Key() const { return nullptr; }

  bool IsMember(int entityId) const { return _world->GetMemberships().Has(_number, entityId); }
  void Forget(std::span<const Entity> members);

  World* _world;

 private:
  void On(Notice& notice, uint64_t ConcernedContainers::Word::*way);
  void Add(int entityId);

  int16_t _worldId;
  bool _isReactive;
  int _number;  // among the world's containers
  EntityFilter _filter;
  EntityMatcher _matcher;
  std::vector<Notice*> _listening;
};

// Dense members with their positions; the storage of most containers.
class EntityList {
 public:
  void Add(Entity entity);
  Entity Remove(int entityId);         // the last member takes its place
  Entity RemoveInOrder(int entityId);  // the members behind it move up
  void Renumber(size_t from = 0);      // after the order of `entities` was changed from outside
  void SortByAge(const World& world);

  std::vector<Entity> entities;

 private:
  std::vector<int> _positions;  // by entity id
};

class EntitySet final : public EntityContainer {
 public:
  using EntityContainer::EntityContainer;

  int Count() const { return static_cast<int>(_members.entities.size()); }
  std::span<const Entity> GetEntities() const { return _members.entities; }
  // How often members have left. While it stands still, whoever was in the set still is.
  unsigned Departures() const { return _departures; }
  void LineUp() override { _members.SortByAge(*_world); }

 protected:
  void Put(Entity newcomer) override { _members.Add(newcomer); }
  Entity Take(int entityId) override;
  void Clear() override;

 private:
  EntityList _members;
  unsigned _departures = 0;
};

// Members in groups, whatever tells the groups apart: all of EntityMultiMap that doesn't depend on its key. A group
// that empties is used again for the next new key, with its memory.
class EntityGroups : public EntityContainer {
 public:
  using EntityContainer::EntityContainer;
  bool IsEmpty() const { return _idle.size() == _groups.size(); }
  void LineUp() final;

 protected:
  static constexpr int NONE = -1;
  struct Group {
    std::vector<Entity> entities;
    size_t hash = 0;  // of its key
    int next = NONE;  // the next group in the same place of the hash table
  };

  // The group for the entity's key; made with AddGroup when there is none.
  virtual int GroupFor(Entity entity) = 0;
  int AddGroup(size_t hash);
  int FirstGroup(size_t hash) const { return _table.empty() ? NONE : _table[hash & (_table.size() - 1)]; }

  void Put(Entity newcomer) override { Put(newcomer, GroupFor(newcomer)); }
  Entity Take(int entityId) final;
  void Changed(Entity member) override;
  void Clear() final;

  std::vector<Group> _groups;

 private:
  struct Place {
    int group = NONE;
    int position = 0;
  };

  void Put(Entity entity, int group);
  void MakeRoom(std::vector<Entity>& full);
  void Link(int group);
  void Unlink(int group);

  std::vector<Place> _places;  // by entity id
  std::vector<int> _table;     // the first group by hash; its size is a power of two
  std::vector<int> _idle;      // empty groups
};

// Members in groups of equal keys.
template <class T>
class EntityMultiMap : public EntityGroups {
 public:
  using KeyType = Held<T>;
  using EntityGroups::EntityGroups;

  bool ContainsKey(const KeyType& key) const { return Find(key, Engine::hashOf(key)) != NONE; }
  // The members with this key; empty when there is none.
  std::span<const Entity> operator[](const KeyType& key) const {
    const int group = Find(key, Engine::hashOf(key));
    return group == NONE ? std::span<const Entity>() : std::span<const Entity>(_groups[group].entities);
  }
  int Count(const KeyType& key) const { return static_cast<int>((*this)[key].size()); }
  void CopyKeys(std::vector<KeyType>& keys) const {
    keys.clear();
    for (size_t i = 0; i < _groups.size(); ++i)
      if (!_groups[i].entities.empty()) keys.push_back(_keys[i]);
  }

 protected:
  int GroupFor(Entity entity) override {
    const KeyType& key = entity.GetHolder<T>();
    const size_t hash = Engine::hashOf(key);
    int group = Find(key, hash);
    if (group != NONE) return group;
    group = AddGroup(hash);
    _keys.resize(_groups.size());
    _keys[group] = key;
    return group;
  }
  const ComponentType* Key() const override { return &typeOf<T>(); }

 private:
  int Find(const KeyType& key, size_t hash) const {
    int group = FirstGroup(hash);
    while (group != NONE && !(_groups[group].hash == hash && Engine::equal(_keys[group], key)))
      group = _groups[group].next;
    return group;
  }

  std::vector<KeyType> _keys;  // by group
};

// One member a key; a second one with a key in use is an error.
template <class T>
class EntityMap final : public EntityMultiMap<T> {
 public:
  using typename EntityMultiMap<T>::KeyType;
  using EntityMultiMap<T>::EntityMultiMap;

  bool TryGetEntity(const KeyType& key, Entity& entity) const {
    const auto members = EntityMultiMap<T>::operator[](key);
    if (members.empty()) return false;
    entity = members[0];
    return true;
  }
  Entity operator[](const KeyType& key) const {
    Entity entity;
    if (!TryGetEntity(key, entity)) throw Engine::KeyNotFoundError("The given key was not present in the map.");
    return entity;
  }

 protected:
  void Put(Entity newcomer) override {
    RefuseTwins(newcomer);
    EntityMultiMap<T>::Put(newcomer);
  }
  void Changed(Entity member) override {
    RefuseTwins(member);
    EntityMultiMap<T>::Changed(member);
  }

 private:
  void RefuseTwins(Entity entity) const {
    Entity holder;
    if (TryGetEntity(entity.GetHolder<T>(), holder) && holder != entity)
      throw Engine::ArgumentError("An item with the same key has already been added.");
  }
};

// Smallest T first, or in an order of its own. Equals keep the order of their arrival.
template <class T>
class EntitySortedSet final : public EntityContainer {
 public:
  using Order = std::function<bool(const T&, const T&)>;  // whether the first one comes before the second

  explicit EntitySortedSet(const EntityQueryBuilder& query, Order order = &Engine::isLess<T>)
      : EntityContainer(query), _order(std::move(order)) {}

  int Count() const { return static_cast<int>(_members.entities.size()); }
  std::span<const Entity> GetEntities() const { return _members.entities; }
  void LineUp() override {
    _members.SortByAge(*_world);
    Sort(1);
  }

 protected:
  void Put(Entity newcomer) override {
    _members.Add(newcomer);
    Sort(_members.entities.size() - 1);
  }
  Entity Take(int entityId) override { return _members.RemoveInOrder(entityId); }
  void Changed(Entity) override { Sort(1); }
  void Clear() override {
    Forget(_members.entities);
    _members.entities.clear();
  }
  const ComponentType* Key() const override { return &typeOf<T>(); }

 private:
  // Moves those from `first` on up to their place. Most often all but one stand right already.
  void Sort(size_t first) {
    auto& entities = _members.entities;
    for (size_t i = std::max<size_t>(first, 1); i < entities.size(); ++i) {
      // An entity that has just lost its component stands here until this set hears of it. Until then it counts as the
      // last.
      const T* value = entities[i].template TryGet<T>();
      const auto isAfter = [&](Entity other) {
        const T* theirs = other.TryGet<T>();
        return !theirs || (value && _order(*value, *theirs));
      };
      size_t place = i;
      while (place > 0 && isAfter(entities[place - 1])) --place;
      if (place == i) continue;
      std::rotate(entities.begin() + place, entities.begin() + i, entities.begin() + i + 1);
      _members.Renumber(place);
    }
  }

  Order _order;
  EntityList _members;
};

// The containers that a world shares between equal queries.
class QueryCache {
 public:
  template <class Container>
  Container& Get(const EntityQueryBuilder& query) {
    return static_cast<Container&>(Get(typeid(Container), query, [](const EntityQueryBuilder& missing) {
      return std::unique_ptr<EntityContainer>(Make<Container>(missing));
    }));
  }

 private:
  struct Entry {
    std::type_index kind;
    EntityFilter filter;
    std::unique_ptr<EntityContainer> container;
  };

  EntityContainer& Get(std::type_index kind, const EntityQueryBuilder& query,
                       std::unique_ptr<EntityContainer> (*make)(const EntityQueryBuilder& query));

  std::vector<Entry> _entries;
};

template <class T>
std::unique_ptr<EntityMap<T>> EntityQueryBuilder::AsMap() const {
  return Make<EntityMap<T>>(WithKey<T>());
}
template <class T>
std::unique_ptr<EntityMultiMap<T>> EntityQueryBuilder::AsMultiMap() const {
  return Make<EntityMultiMap<T>>(WithKey<T>());
}
template <class T>
std::unique_ptr<EntitySortedSet<T>> EntityQueryBuilder::AsSortedSet() const {
  return Make<EntitySortedSet<T>>(WithKey<T>());
}
template <class T, class Order>
std::unique_ptr<EntitySortedSet<T>> EntityQueryBuilder::AsSortedSet(Order order) const {
  return Make<EntitySortedSet<T>>(WithKey<T>(), std::move(order));
}
template <class T>
EntityMultiMap<T>& EntityQueryBuilder::SharedMultiMap() const {
  return _world->GetQueryCache().Get<EntityMultiMap<T>>(WithKey<T>());
}

}  // namespace Norvec
