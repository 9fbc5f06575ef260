#include "ecs/EntityContainers.h"

namespace Norvec {

EntityContainer::EntityContainer(const EntityQueryBuilder& query)
    : _world(&query.GetWorld()),
      _worldId(query.GetWorld().WorldId),
      _isReactive(query.Filter().IsReactive()),
      _filter(query.Filter()),
      _matcher(query.Matcher()) {}

void EntityContainer::On(Engine::Event<int>& event, Reaction reaction) {
  _subscriptions.push_back(event.Subscribe([this, reaction](int entityId) { React(reaction, entityId); }));
}

bool EntityContainer::Matches(int entityId) const {
  return _matcher(*_world, entityId) && !_world->IsEntityLeaving(entityId);
}

void EntityContainer::React(Reaction reaction, int entityId) {
  switch (reaction) {
    case Reaction::Add:
      if (Matches(entityId)) Add(entityId);
      break;
    case Reaction::Remove:
      Remove(entityId);
      break;
    case Reaction::RemoveUnlessFitting:
      if (!_matcher.Fits(*_world, entityId)) Remove(entityId);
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
  withEither.ForEach([&](int type) { onAbsence(type, Reaction::RemoveUnlessFitting); });
  withoutEither.ForEach([&](int type) { onPresence(type, Reaction::RemoveUnlessFitting); });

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

}  // namespace Norvec
