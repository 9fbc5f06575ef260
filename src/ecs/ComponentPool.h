#pragma once
// The components of one type in one world: values in dense slots, an index from entity to slot. Several entities may
// share a slot. Values lie in fixed pages, so a reference to one survives additions; a removal moves the last value
// into the hole. Entity 0 stands for the world itself.

#include <span>
#include <vector>

#include "ecs/Entity.h"

namespace Norvec {

class ComponentPool {
 public:
  static constexpr int NO_SLOT = -1;

  ComponentPool(const ComponentType& type, int maxCapacity);
  ~ComponentPool();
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
  std::shared_ptr<ICopyProcessor> copyProcessor;

  // A Held<T>. A slot that was just claimed holds the default one.
  void* At(unsigned slot) { return _pages[slot / _pageSize] + slot % _pageSize * type.size; }
  template <class T>
  Held<T>& Value(unsigned slot) {
    constexpr unsigned size = pageSize(sizeof(Held<T>));
    return reinterpret_cast<Held<T>*>(_pages[slot / size])[slot % size];
  }
  // The used part of each page in turn, for walking every value.
  int PageCount() const { return static_cast<int>((Count() + _pageSize - 1) / _pageSize); }
  template <class T>
  std::span<Held<T>> Page(int index) {
    return {reinterpret_cast<Held<T>*>(_pages[index]), std::min(_pageSize, Count() - index * _pageSize)};
  }

 private:
  struct Link {
    int entityId;
    int references;
  };

  // Slots of one page: a power of two, in about 8 KB.
  static constexpr unsigned pageSize(size_t valueSize) {
    return static_cast<unsigned>(std::clamp<size_t>(std::bit_floor(8192 / valueSize), 16, 1024));
  }

  void Map(int entityId, int slot);
  void Reserve(int slots);

  std::vector<int> _slots;   // by entity
  unsigned _known;           // how many there are
  std::vector<Link> _links;  // by slot
  std::vector<char*> _pages;
  const unsigned _pageSize;
  int _maxCapacity;
};

class ICopyProcessor {
 public:
  virtual ~ICopyProcessor() = default;
  virtual void Copy(const void* held, Entity source, Entity target, bool isEnabled) = 0;
};

// Changes the copy that a cloned entity gets of a component (see ComponentCloner).
template <class T>
class IComponentCopyProcessor : public ICopyProcessor {
 public:
  virtual Held<T> Copy(const Held<T>& component) = 0;
  virtual void PostProcessing(Entity source, Entity target, bool isEnabled) = 0;

 private:
  void Copy(const void* held, Entity source, Entity target, bool isEnabled) final {
    const Held<T> copy = Copy(*static_cast<const Held<T>*>(held));
    typeOf<T>().Set(target, &copy, isEnabled);
    PostProcessing(source, target, isEnabled);
  }
};

}  // namespace Norvec
