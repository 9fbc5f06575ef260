#include "ecs/EntityQuery.h"

#include "ecs/EntityContainers.h"

namespace Norvec {

void EntityFilter::Add(FilterKind kind, const ComponentType& type) {
  switch (kind) {
    case FilterKind::WhenAdded:
      whenAdded.Add(type.index);
      break;
    case FilterKind::WhenChanged:
      whenChanged.Add(type.index);
      break;
    case FilterKind::WhenRemoved:
      whenRemoved.Add(type.index);
      break;
    default:
      break;
  }
  const bool isAbsence = kind == FilterKind::Without || kind == FilterKind::WhenRemoved;
  (isAbsence ? without : with).Add(type.index);
}

void EntityFilter::AddEither(FilterKind kind, const ComponentEnum& group) {
  if (group.IsEmpty()) return;
  group.ForEach([&](int type) {
    if (kind == FilterKind::WhenAdded) whenAdded.Add(type);
    if (kind == FilterKind::WhenChanged) whenChanged.Add(type);
    if (kind == FilterKind::WhenRemoved) whenRemoved.Add(type);
  });
  const bool isAbsence = kind == FilterKind::Without || kind == FilterKind::WhenRemoved;
  auto& groups = isAbsence ? withoutEither : withEither;
  if (std::find(groups.begin(), groups.end(), group) != groups.end()) return;
  // Kept in one order, so that equal queries compare equal however they were written.
  const auto isLess = [](const ComponentEnum& a, const ComponentEnum& b) {
    return std::ranges::lexicographical_compare(a.Words(), b.Words());
  };
  groups.insert(std::upper_bound(groups.begin(), groups.end(), group, isLess), group);
}

EntityMatcher::EntityMatcher(const EntityFilter& filter, std::vector<Predicate> predicates)
    : _enabledEntities(filter.enabledEntities),
      _withEither(filter.withEither),
      _withoutEither(filter.withoutEither),
      _predicates(std::move(predicates)) {
  for (size_t i = 0; i < filter.with.Words().size(); ++i) {
    const uint64_t all = filter.with.Words()[i], none = filter.without.Words()[i];
    if (all | none) _tests.push_back({static_cast<int>(i), all, none});
  }
  std::ranges::stable_sort(_tests, std::greater(), [](const WordTest& test) { return std::popcount(test.all); });
}

bool EntityMatcher::Fits(const World& world, int entityId) const {
  if (!world.IsEntityAlive(entityId) || world.IsEntityEnabled(entityId) != _enabledEntities) return false;
  const auto has = world.Enabled(entityId).Words();
  for (const WordTest& test : _tests)
    if ((has[test.word] & test.all) != test.all || has[test.word] & test.none) return false;
  const auto matches = [&](const ComponentEnum& group, bool present) {
    for (size_t i = 0; i < has.size(); ++i)
      if (group.Words()[i] & (present ? has[i] : ~has[i])) return true;
    return false;
  };
  for (const ComponentEnum& group : _withEither)
    if (!matches(group, true)) return false;
  for (const ComponentEnum& group : _withoutEither)
    if (!matches(group, false)) return false;
  return true;
}

bool EntityMatcher::operator()(const World& world, int entityId) const {
  return Fits(world, entityId) && Holds(world, entityId, false);
}

bool EntityMatcher::Keeps(const World& world, int entityId) const {
  return Fits(world, entityId) && Holds(world, entityId, true);
}

bool EntityMatcher::Holds(const World& world, int entityId, bool isMember) const {
  for (const Predicate& predicate : _predicates)
    if ((predicate.removes || !isMember) && !predicate.holds(world.GetEntity(entityId))) return false;
  return true;
}

Memberships::Gates EntityMatcher::Gates() const {
  Memberships::Gates gates;
  for (size_t i = 0; i < std::min(gates.size(), _tests.size()); ++i)
    gates[i] = {_tests[i].word, _tests[i].all | _tests[i].none, _tests[i].all};
  return gates;
}

EntityQueryBuilder& EntityQueryBuilder::AddEither(FilterKind kind, std::span<const ComponentType* const> types) {
  ComponentEnum group;
  for (const ComponentType* type : types) group.Add(type->index);
  _filter.AddEither(kind, group);
  return *this;
}

std::unique_ptr<EntitySet> EntityQueryBuilder::AsSet() const { return Make<EntitySet>(*this); }

EntitySet& EntityQueryBuilder::SharedSet() const { return _world->GetQueryCache().Get<EntitySet>(*this); }

std::function<bool(Entity)> EntityQueryBuilder::AsPredicate() const {
  return [world = _world, matcher = Matcher()](Entity entity) {
    return entity.IsAlive() && entity.GetWorld() == world && matcher(*world, entity.EntityId);
  };
}

void EntityQueryBuilder::ForEach(const std::function<void(Entity)>& visit) const {
  const EntityMatcher matcher = Matcher();
  for (int id = 1; id <= _world->LastEntityId(); ++id)
    if (matcher(*_world, id)) visit(_world->GetEntity(id));
}

bool EntityQueryBuilder::Any() const {
  const EntityMatcher matcher = Matcher();
  for (int id = 1; id <= _world->LastEntityId(); ++id)
    if (matcher(*_world, id)) return true;
  return false;
}

}  // namespace Norvec
