#include "ecs/EntityContainers.h"

namespace Norvec {

EntityContainer::EntityContainer(const EntityQueryBuilder& query)
    : _world(&query.GetWorld()),
      _worldId(query.GetWorld().WorldId),
      _isReactive(query.Filter().IsReactive()),
      _filter(query.Filter()),
      _matcher(query.Matcher()) {}

EntityContainer::~EntityContainer() = default;

void EntityContainer::On(Engine::Event<int>& event, Reaction reaction) {
  _subscriptions.push_back(event.Subscribe([this, reaction](int entityId) { React(reaction, entityId); }));
}

bool EntityContainer::Fits(int entityId) const {
  return !_world->IsEntityLeaving(entityId) && _matcher.Fits(*_world, entityId);
}

bool EntityContainer::Matches(int entityId) const {
  return !_world->IsEntityLeaving(entityId) && _matcher(*_world, entityId);
}

// Somebody who heard of the change earlier may have changed the entity again. So what it has now counts, not the news.
void EntityContainer::React(Reaction reaction, int entityId) {
  switch (reaction) {
    case Reaction::Add:
      if (Matches(entityId)) Add(entityId);
      break;
    case Reaction::Remove:
      if (!IsMember(entityId)) break;
      Matches(entityId) ? Changed(entityId) : Remove(entityId);  // it may have come back with another key
      break;
    case Reaction::RemoveEither:
      if (!Fits(entityId)) Remove(entityId);
      break;
    case Reaction::AddOrRemove:
      Matches(entityId) ? Add(entityId) : Remove(entityId);
      break;
    case Reaction::Rekey:
      Changed(entityId);
      break;
  }
}

void EntityContainer::Init() {
  const auto store = [&](int type) -> ComponentStore& { return _world->Store(ComponentType::At(type)); };
  const auto onPresence = [&](int type, Reaction reaction) {
    On(store(type).added, reaction);
    On(store(type).enabled, reaction);
  };
  const auto onAbsence = [&](int type, Reaction reaction) {
    On(store(type).removed, reaction);
    On(store(type).disabled, reaction);
  };

  On(_world->entityDisposing, Reaction::Remove);
  On(_filter.enabledEntities ? _world->entityDisabled : _world->entityEnabled, Reaction::Remove);
  _filter.with.ForEach([&](int type) { onAbsence(type, Reaction::Remove); });
  _filter.without.ForEach([&](int type) { onPresence(type, Reaction::Remove); });
  ComponentEnum withEither, withoutEither;
  for (const ComponentEnum& group : _filter.withEither) group.ForEach([&](int type) { withEither.Add(type); });
  for (const ComponentEnum& group : _filter.withoutEither) group.ForEach([&](int type) { withoutEither.Add(type); });
  withEither.ForEach([&](int type) { onAbsence(type, Reaction::RemoveEither); });
  withoutEither.ForEach([&](int type) { onPresence(type, Reaction::RemoveEither); });

  ComponentEnum withPredicate;
  for (const auto& predicate : _matcher.Predicates())
    if (predicate.removes) withPredicate.Add(predicate.type->index);
  withPredicate.ForEach([&](int type) { On(store(type).changed, Reaction::AddOrRemove); });

  if (_isReactive) {
    _filter.whenAdded.ForEach([&](int type) { onPresence(type, Reaction::Add); });
    _filter.whenChanged.ForEach([&](int type) {
      if (!withPredicate.Has(type)) On(store(type).changed, Reaction::Add);
    });
    _filter.whenRemoved.ForEach([&](int type) { onAbsence(type, Reaction::Add); });
  } else {
    On(_filter.enabledEntities ? _world->entityEnabled : _world->entityDisabled, Reaction::Add);
    _filter.with.ForEach([&](int type) { onPresence(type, Reaction::Add); });
    _filter.without.ForEach([&](int type) { onAbsence(type, Reaction::Add); });
    withEither.ForEach([&](int type) { onPresence(type, Reaction::Add); });
    withoutEither.ForEach([&](int type) { onAbsence(type, Reaction::Add); });
    if (_filter.with.IsEmpty() && _filter.withEither.empty()) On(_world->entityCreated, Reaction::Add);
  }
  if (Key()) On(_world->Store(*Key()).changed, Reaction::Rekey);

  if (_isReactive) return;
  for (int id = 1; id <= _world->LastEntityId(); ++id)
    if (Matches(id)) Add(id);
}

void EntityList::Add(Entity entity) {
  if (static_cast<size_t>(entity.EntityId) >= _positions.size()) _positions.resize(entity.EntityId * 3 / 2 + 8, -1);
  _positions[entity.EntityId] = static_cast<int>(entities.size());
  entities.push_back(entity);
}

Entity EntityList::Remove(int entityId) {
  const int position = std::exchange(_positions[entityId], -1);
  const Entity removed = entities[position];
  if (removed != entities.back()) {
    entities[position] = entities.back();
    _positions[entities[position].EntityId] = position;
  }
  entities.pop_back();
  return removed;
}

Entity EntityList::RemoveInOrder(int entityId) {
  const int position = std::exchange(_positions[entityId], -1);
  const Entity removed = entities[position];
  entities.erase(entities.begin() + position);
  Renumber(position);
  return removed;
}

void EntityList::Clear() {
  for (const Entity entity : entities) _positions[entity.EntityId] = -1;
  entities.clear();
}

void EntityList::Renumber(size_t from) {
  for (size_t i = from; i < entities.size(); ++i) _positions[entities[i].EntityId] = static_cast<int>(i);
}

void EntitySet::Add(int entityId) {
  if (IsMember(entityId)) return;
  const Entity entity = _world->GetEntity(entityId);
  _members.Add(entity);
  EntityAdded(entity);
}

void EntitySet::Remove(int entityId) {
  if (!IsMember(entityId)) return;
  ++_departures;
  EntityRemoved(_members.Remove(entityId));
}

void EntitySet::Clear() {
  ++_departures;
  _members.Clear();
}

void EntityGroups::Add(int entityId) {
  if (IsMember(entityId)) return;
  const Entity entity = _world->GetEntity(entityId);
  Put(entity, GroupFor(entity));
  EntityAdded(entity);
}

void EntityGroups::Remove(int entityId) {
  if (IsMember(entityId)) EntityRemoved(Take(entityId));
}

void EntityGroups::Changed(int entityId) {
  if (!IsMember(entityId)) return;
  const int group = GroupFor(_world->GetEntity(entityId));
  if (group != _places[entityId].group) Put(Take(entityId), group);
}

void EntityGroups::Clear() {
  for (int group = 0; group < static_cast<int>(_groups.size()); ++group) {
    auto& entities = _groups[group].entities;
    if (entities.empty()) continue;
    for (const Entity entity : entities) _places[entity.EntityId] = {};
    entities.clear();
    Unlink(group);
  }
}

void EntityGroups::Put(Entity entity, int group) {
  if (static_cast<size_t>(entity.EntityId) >= _places.size()) _places.resize(entity.EntityId * 3 / 2 + 8);
  auto& entities = _groups[group].entities;
  _places[entity.EntityId] = {group, static_cast<int>(entities.size())};
  if (entities.capacity() == 0) entities.reserve(4);  // few groups outgrow that, so they soon stop asking for memory
  entities.push_back(entity);
}

Entity EntityGroups::Take(int entityId) {
  const Place place = std::exchange(_places[entityId], {});
  auto& entities = _groups[place.group].entities;
  const Entity taken = entities[place.position];
  if (taken != entities.back()) {
    entities[place.position] = entities.back();
    _places[entities[place.position].EntityId].position = place.position;
  }
  entities.pop_back();
  if (entities.empty()) Unlink(place.group);
  return taken;
}

int EntityGroups::AddGroup(size_t hash) {
  if (_idle.empty()) {
    _idle.push_back(static_cast<int>(_groups.size()));
    _groups.emplace_back();
    if (_groups.size() > _table.size()) {
      _table.assign(std::max<size_t>(8, _table.size() * 2), NONE);
      for (int group = 0; group < _idle[0]; ++group) Link(group);
    }
  }
  const int group = _idle.back();
  _idle.pop_back();
  _groups[group].hash = hash;
  Link(group);
  return group;
}

void EntityGroups::Link(int group) {
  int& first = _table[_groups[group].hash & (_table.size() - 1)];
  _groups[group].next = std::exchange(first, group);
}

void EntityGroups::Unlink(int group) {
  int* link = &_table[_groups[group].hash & (_table.size() - 1)];
  while (*link != group) link = &_groups[*link].next;
  *link = _groups[group].next;
  _idle.push_back(group);
}

EntityContainer& QueryCache::Get(std::type_index kind, const EntityQueryBuilder& query,
                                 std::unique_ptr<EntityContainer> (*make)(const EntityQueryBuilder& query)) {
  if (!query.Matcher().Predicates().empty())
    throw Engine::NotSupportedError("A query with a predicate can't be shared");
  for (const Entry& entry : _entries)
    if (entry.kind == kind && entry.filter == query.Filter()) return *entry.container;
  _entries.push_back({kind, query.Filter(), make(query)});
  return *_entries.back().container;
}

}  // namespace Norvec
