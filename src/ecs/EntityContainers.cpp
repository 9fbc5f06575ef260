#include "ecs/EntityContainers.h"

namespace Norvec {

EntityContainer::EntityContainer(const EntityQueryBuilder& query)
    : _world(&query.GetWorld()),
      _worldId(query.GetWorld().WorldId),
      _isReactive(query.Filter().IsReactive()),
      _filter(query.Filter()),
      _matcher(query.Matcher()) {
  _number = _world->GetMemberships().Add(*this, _matcher.Gates());
}

EntityContainer::~EntityContainer() {
  if (World::Find(_worldId) != _world) return;  // it went before
  for (Notice* notice : _listening) notice->containers.Remove(_number);
  _world->GetMemberships().Remove(_number);
  _world->ContainersChanged();
}

void EntityContainer::On(Notice& notice, uint64_t ConcernedContainers::Word::*way) {
  notice.containers.Add(_number, way);
  _listening.push_back(&notice);
}

void EntityContainer::MayEnter(int entityId) {
  if (!IsMember(entityId) && !_world->IsEntityLeaving(entityId) && _matcher(*_world, entityId)) Add(entityId);
}

void EntityContainer::MayLeave(int entityId) {
  if (!IsMember(entityId)) return;
  if (!_world->IsEntityLeaving(entityId) && _matcher.Keeps(*_world, entityId)) {
    Changed(_world->GetEntity(entityId));  // it may have gone and come back meanwhile
    return;
  }
  _world->GetMemberships().Put(_number, entityId, false);
  const Entity gone = Take(entityId);
  if (EntityRemoved.IsHeard()) EntityRemoved(gone);
}

void EntityContainer::Add(int entityId) {
  const Entity entity = _world->GetEntity(entityId);
  Put(entity);
  _world->GetMemberships().Put(_number, entityId, true);
  if (EntityAdded.IsHeard()) EntityAdded(entity);
}

void EntityContainer::Forget(std::span<const Entity> members) {
  for (const Entity member : members) _world->GetMemberships().Put(_number, member.EntityId, false);
}

void EntityContainer::Init() {
  using Word = ConcernedContainers::Word;
  constexpr auto entry = &Word::entry, exit = &Word::exit;
  const auto store = [&](int type) -> ComponentStore& { return _world->Store(ComponentType::At(type)); };
  const auto onPresence = [&](int type, uint64_t Word::*way) {
    On(store(type).added, way);
    On(store(type).enabled, way);
  };
  const auto onAbsence = [&](int type, uint64_t Word::*way) {
    On(store(type).removed, way);
    On(store(type).disabled, way);
  };
  ComponentEnum needed = _filter.with, unwanted = _filter.without;
  for (const ComponentEnum& group : _filter.withEither) group.ForEach([&](int type) { needed.Add(type); });
  for (const ComponentEnum& group : _filter.withoutEither) group.ForEach([&](int type) { unwanted.Add(type); });

  On(_world->entityDisposing, exit);
  On((_filter.enabledEntities ? _world->entityDisabled : _world->entityEnabled), exit);
  needed.ForEach([&](int type) { onAbsence(type, exit); });
  unwanted.ForEach([&](int type) { onPresence(type, exit); });
  for (const auto& predicate : _matcher.Predicates()) {
    if (!predicate.removes) continue;
    On(store(predicate.type->index).changed, entry);
    On(store(predicate.type->index).changed, exit);
  }
  if (Key()) On(_world->Store(*Key()).changed, exit);
  _world->ContainersChanged();

  if (_isReactive) {
    _filter.whenAdded.ForEach([&](int type) { onPresence(type, entry); });
    _filter.whenChanged.ForEach([&](int type) { On(store(type).changed, entry); });
    _filter.whenRemoved.ForEach([&](int type) { onAbsence(type, entry); });
    return;
  }
  On((_filter.enabledEntities ? _world->entityEnabled : _world->entityDisabled), entry);
  needed.ForEach([&](int type) { onPresence(type, entry); });
  unwanted.ForEach([&](int type) { onAbsence(type, entry); });
  if (needed.IsEmpty()) On(_world->entityCreated, entry);
  for (int id = 1; id <= _world->LastEntityId(); ++id) MayEnter(id);
  LineUp();  // in the order of age, as ids are used again
}

void EntityList::Add(Entity entity) {
  if (static_cast<size_t>(entity.EntityId) >= _positions.size()) _positions.resize(entity.EntityId * 3 / 2 + 8);
  _positions[entity.EntityId] = static_cast<int>(entities.size());
  entities.push_back(entity);
}

Entity EntityList::Remove(int entityId) {
  const int position = _positions[entityId];
  const Entity removed = entities[position];
  if (removed != entities.back()) {
    entities[position] = entities.back();
    _positions[entities[position].EntityId] = position;
  }
  entities.pop_back();
  return removed;
}

Entity EntityList::RemoveInOrder(int entityId) {
  const int position = _positions[entityId];
  const Entity removed = entities[position];
  entities.erase(entities.begin() + position);
  Renumber(position);
  return removed;
}

void EntityList::Renumber(size_t from) {
  for (size_t i = from; i < entities.size(); ++i) _positions[entities[i].EntityId] = static_cast<int>(i);
}

void EntityList::SortByAge(const World& world) {
  world.SortByAge(entities);
  Renumber();
}

Entity EntitySet::Take(int entityId) {
  ++_departures;
  return _members.Remove(entityId);
}

void EntitySet::Clear() {
  ++_departures;
  Forget(_members.entities);
  _members.entities.clear();
}

void EntityGroups::Changed(Entity member) {
  const int group = GroupFor(member);
  if (group != _places[member.EntityId].group) Put(Take(member.EntityId), group);
}

void EntityGroups::Clear() {
  for (int group = 0; group < static_cast<int>(_groups.size()); ++group) {
    auto& entities = _groups[group].entities;
    if (entities.empty()) continue;
    Forget(entities);
    entities.clear();
    Unlink(group);
  }
}

void EntityGroups::LineUp() {
  std::vector<Entity> members;
  for (const Group& group : _groups) members.insert(members.end(), group.entities.begin(), group.entities.end());
  _world->SortByAge(members);
  _groups.clear();
  _table.clear();
  _idle.clear();
  for (const Entity member : members) Put(member, GroupFor(member));
}

void EntityGroups::Put(Entity entity, int group) {
  if (static_cast<size_t>(entity.EntityId) >= _places.size()) _places.resize(entity.EntityId * 3 / 2 + 8);
  auto& entities = _groups[group].entities;
  _places[entity.EntityId] = {group, static_cast<int>(entities.size())};
  if (entities.size() == entities.capacity()) MakeRoom(entities);
  entities.push_back(entity);
}

// Which groups are large changes all the time. So one that grows takes over what an idle one has before it asks for
// memory.
void EntityGroups::MakeRoom(std::vector<Entity>& full) {
  for (const int idle : _idle) {
    auto& spare = _groups[idle].entities;
    if (spare.capacity() <= full.size()) continue;
    spare.assign(full.begin(), full.end());
    full.clear();
    std::swap(full, spare);
    return;
  }
  if (full.empty()) full.reserve(16);  // few outgrow that
}

Entity EntityGroups::Take(int entityId) {
  const Place place = _places[entityId];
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
