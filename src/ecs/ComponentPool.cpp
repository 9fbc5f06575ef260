/*
 * Keeps values packed: a new slot lies behind the last one and a freed one is filled from the end,
 * so the used slots run from 0 without gaps. Each link counts the entities mapped to its slot, and
 * the value goes when that count reaches zero. A flag has at most one slot, shared by all its
 * entities. Claim and Share let go of what the entity had through Drop before they map it anew.
 */
#include "ecs/ComponentPool.h"

#include <fmt/format.h>

#include "engine/Errors.h"

namespace Norvec {

ComponentPool::ComponentPool(const ComponentType& poolType, int maxCapacity)
    : type(poolType),
      copyProcessor(poolType.makeCopyProcessor ? poolType.makeCopyProcessor() : nullptr),
      _slots(poolType.setup.mappingAvgSize, NO_SLOT),
      _known(_slots.size()),
      _pageSize(pageSize(type.size)),
      _maxCapacity(maxCapacity) {
  _links.reserve(type.isFlag ? 1 : type.setup.minCapacity);
}

ComponentPool::~ComponentPool() {
  for (char* page : _pages) {
    if (type.destroy)
      for (unsigned i = 0; i < _pageSize; ++i) type.destroy(page + i * type.size);
    ::operator delete(page);
  }
}

void ComponentPool::Reserve(int slots) {
  while (_pages.size() * _pageSize < static_cast<size_t>(slots)) {
    auto* page = static_cast<char*>(::operator new(_pageSize* type.size));
    // The whole page gets default values, used or not, so that the destructor can destroy it whole
    // without asking for the count.
    for (unsigned i = 0; i < _pageSize; ++i) type.construct(page + i * type.size);
    _pages.push_back(page);
  }
}

void ComponentPool::Map(int entityId, int slot) {
  if (static_cast<unsigned>(entityId) >= _known) {
    _slots.resize(std::max<size_t>(entityId + 1, _slots.size() * 2), NO_SLOT);
    _known = static_cast<unsigned>(_slots.size());
  }
  _slots[entityId] = slot;
}

bool ComponentPool::Claim(int entityId) {
  const int slot = SlotOf(entityId);
  if (slot != NO_SLOT && (type.isFlag || _links[slot].references == 1)) return false;
  if (type.isFlag && Count() > 0) {
    ++_links[0].references;
    Map(entityId, 0);
    return true;
  }
  if (Count() >= _maxCapacity)
    throw Engine::InvalidOperationError(fmt::format("Max number of component of type {} reached", type.name));
  // Only after the capacity check, so that a refused claim leaves the shared value in place.
  // Others still hold the slot, so this moves nothing.
  if (slot != NO_SLOT) Drop(entityId);
  const int last = Count();
  Reserve(std::max(last + 1, type.isFlag ? 1 : type.setup.minCapacity));
  _links.push_back({entityId, 1});
  Map(entityId, last);
  return slot == NO_SLOT;
}

bool ComponentPool::Share(int entityId, int referenceId) {
  if (type.isFlag) return Claim(entityId);
  if (SlotOf(entityId) == SlotOf(referenceId)) return false;
  const bool hadNone = !Drop(entityId);
  // Looked up only now, since Drop may move it: when the entity was alone in slot 0 and its
  // reference in slot 4, the last, the reference is now in slot 0.
  const int slot = SlotOf(referenceId);
  ++_links[slot].references;
  Map(entityId, slot);
  return hadNone;
}

bool ComponentPool::Drop(int entityId) {
  const int slot = SlotOf(entityId);
  if (slot == NO_SLOT) return false;
  _slots[entityId] = NO_SLOT;
  Link& link = _links[slot];
  if (--link.references > 0) {
    if (!type.isFlag && link.entityId == entityId)
      link.entityId = static_cast<int>(std::find(_slots.begin(), _slots.end(), slot) - _slots.begin());
    return true;
  }
  const int last = Count() - 1;
  if (slot != last) {
    type.swap ? type.swap(At(last), At(slot)) : void(std::memcpy(At(slot), At(last), type.size));
    link = _links[last];
    if (link.references == 1) {
      _slots[link.entityId] = slot;
    } else {
      // A link names just one of its sharers, so the whole index is searched for them.
      std::replace(_slots.begin(), _slots.end(), last, slot);
    }
  }
  _links.pop_back();
  // Last, since letting go of the value may remove or add other components of this pool.
  type.reset(At(last));
  return true;
}

bool ComponentPool::SetMaxCapacity(int capacity, int worldCapacity) {
  // With 60 in use, asking for 100 in a world of 50 gives 60, and false.
  _maxCapacity = std::max(Count(), std::min({capacity, worldCapacity, type.isFlag ? 1 : capacity}));
  return _maxCapacity == capacity;
}

}  // namespace Norvec
