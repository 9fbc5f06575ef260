#pragma once
// The components of one type in one world: values in dense slots, an index from entity to slot. Several entities may
// share a slot. Values lie in fixed pages, so a reference to one survives additions; a removal moves the last value
// into the hole. Entity 0 stands for the world itself.

#include <span>
#include <vector>

#include "ecs/ComponentType.h"

namespace Norvec {

class ComponentPool {
 public:
  static constexpr int NO_SLOT = -1;

  ComponentPool(const ComponentType& type, int maxCapacity);
  virtual ~ComponentPool() = default;
  ComponentPool(const ComponentPool&) = delete;
  ComponentPool& operator=(const ComponentPool&) = delete;

  int SlotOf(int entityId) const { return static_cast<unsigned>(entityId) < _known ? _slots[entityId] : NO_SLOT; }
  bool Has(int entityId) const { return SlotOf(entityId) != NO_SLOT; }
  int Count() const { return static_cast<int>(_links.size()); }
  int MaxCapacity() const { return _maxCapacity; }
  // The entity that the slot of this one was made for, or the one it has passed to since.
  int OwnerOf(int entityId) const { return type.isFlag ? entityId : _links[SlotOf(entityId)].entityId; }
  // Other entities have the same value, not an equal one.
  bool IsShared(int entityId) const { return !type.isFlag && _links[SlotOf(entityId)].references > 1; }

  // Gives the entity a slot of its own; true when it had none before. The caller writes the value.
  bool Claim(int entityId);
  // Lets the entity share the slot of another one that has the component; true when it had none before.
  bool Share(int entityId, int referenceId);
  // Takes the component from the entity; false when it had none.
  bool Drop(int entityId);
  // Bounded by what the pool holds already; true when the capacity now is the one asked for.
  bool SetMaxCapacity(int capacity, int worldCapacity);

  const ComponentType& type;
  bool denyCopy = false;  // see ComponentCloner

  virtual void* At(int slot) = 0;
  virtual void Assign(int slot, const void* held) = 0;

 protected:
  virtual void Reserve(int slots) = 0;
  virtual void SwapSlots(int a, int b) = 0;
  virtual void ClearSlot(int slot) = 0;  // lets go of what the value holds

  std::vector<void*> _pages;  // arrays of values, owned by the pool of the type

 private:
  struct Link {
    int entityId;
    int references;
  };

  void Map(int entityId, int slot);

  std::vector<int> _slots;   // by entity
  unsigned _known;           // how many there are
  std::vector<Link> _links;  // by slot
  int _maxCapacity;
};

// Changes the copy that a cloned entity gets of a component (see ComponentCloner).
template <class T>
class IComponentCopyProcessor {
 public:
  virtual ~IComponentCopyProcessor() = default;
  virtual Held<T> Copy(const Held<T>& component) = 0;
  virtual void PostProcessing(Entity source, Entity target, bool isEnabled) = 0;
};

template <class T>
class ComponentPoolOf final : public ComponentPool {
 public:
  // Slots of one page: a power of two, in about 8 KB.
  static constexpr unsigned PAGE = std::clamp<size_t>(std::bit_floor(8192 / sizeof(Held<T>)), 16, 1024);

  using ComponentPool::ComponentPool;
  ~ComponentPoolOf() override {
    for (void* page : _pages) delete[] static_cast<Held<T>*>(page);
  }

  Held<T>& Value(unsigned slot) { return static_cast<Held<T>*>(_pages[slot / PAGE])[slot % PAGE]; }
  // The used part of each page in turn, for walking every value.
  int PageCount() const { return static_cast<int>((Count() + PAGE - 1) / PAGE); }
  std::span<Held<T>> Page(int index) {
    return {static_cast<Held<T>*>(_pages[index]), std::min(PAGE, Count() - index * PAGE)};
  }

  void* At(int slot) override { return &Value(slot); }
  void Assign(int slot, const void* held) override { Value(slot) = *static_cast<const Held<T>*>(held); }

  std::shared_ptr<IComponentCopyProcessor<T>> copyProcessor;

 protected:
  void Reserve(int slots) override {
    while (_pages.size() * PAGE < static_cast<size_t>(slots)) _pages.push_back(new Held<T>[PAGE]());
  }
  void SwapSlots(int a, int b) override { std::swap(Value(a), Value(b)); }
  void ClearSlot(int slot) override {
    if constexpr (!std::is_trivially_destructible_v<Held<T>>)
      const Held<T> gone = std::exchange(Value(slot), Held<T>{});
  }
};

}  // namespace Norvec
