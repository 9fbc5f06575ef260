#pragma once
// A small handle to one entity of one world. It may outlive the entity: then it is no longer alive, reads as having
// nothing, and writes through it are refused with a logged error. The operations are defined in World.h.

#include <compare>
#include <cstdint>
#include <functional>
#include <string>

#include "ecs/ComponentType.h"

namespace Norvec {

class World;
class ComponentCloner;

struct Entity {
  int16_t Version = 0;   // of the entity's slot when the handle was made
  int16_t WorldId = 0;   // 0: no world, the empty handle
  int32_t EntityId = 0;  // from 1

  bool operator==(const Entity&) const = default;
  // By id; a stable order for keys.
  std::strong_ordering operator<=>(const Entity& other) const;
  explicit operator bool() const { return WorldId != 0; }

  World* GetWorld() const;
  bool IsAlive() const;
  // The entity was there and has gone; false for the empty handle.
  bool IsDisposed() const { return WorldId > 0 && !IsAlive(); }
  std::string ToText() const;

  bool IsEnabled() const;
  void Enable() const;
  void Disable() const;
  // Announces the end while all data is intact, then takes the entity out of the world. Nothing on a dead one.
  void Dispose() const;

  // Writes the component; a disabled one is enabled. Announces added, or changed (then enabled).
  template <class T>
  void Set(const T& value) const requires isPlain<T>;
  template <class T>
  void Set() const;
  template <class T>
  void Set(Held<T> holder) const requires(!isPlain<T>);
  // Writes the component and leaves it disabled: there, but absent for queries.
  template <class T>
  void SetDisabled(const T& value = {}) const requires isPlain<T>;
  // Shares one value with another entity of the world, until either is set anew.
  template <class T>
  void SetSameAs(Entity reference) const;
  template <class T>
  void SetSameAsWorld() const;
  // Does nothing when the component is absent, as do Enable and Disable.
  template <class T>
  void Remove() const;

  // Present, enabled or not.
  template <class T>
  bool Has() const;
  // The value; it must be there. The reference survives additions, not removals.
  template <class T>
  T& Get() const;
  // The value, or null when the component is absent.
  template <class T>
  T* TryGet() const;
  // What keeps a component that is a class or contract: its shared pointer or handle.
  template <class T>
  Held<T>& GetHolder() const;

  // Present and enabled, as queries see it.
  template <class T>
  bool IsEnabled() const;
  template <class T>
  void Enable() const;
  template <class T>
  void Disable() const;
  // To be called after a value was changed in place, where anybody may watch it: sets keyed or sorted by it, too.
  template <class T>
  void NotifyChanged() const;

  // The same by run-time type. `held` points to a Held<T>.
  bool Has(const ComponentType& type) const;
  bool IsEnabled(const ComponentType& type) const;
  void* Get(const ComponentType& type) const;  // null when absent
  void Remove(const ComponentType& type) const;
  void Enable(const ComponentType& type) const;
  void Disable(const ComponentType& type) const;
  void NotifyChanged(const ComponentType& type) const;
  void SetSameAs(const ComponentType& type, Entity reference) const;
  void SetSameAsWorld(const ComponentType& type) const;

  // A copy with copies of all components, in the same world; disabled when this one is.
  Entity CopyTo(World& world, ComponentCloner& cloner) const;
};

}  // namespace Norvec

template <>
struct std::hash<Norvec::Entity> {
  size_t operator()(const Norvec::Entity& entity) const noexcept {
    return (static_cast<size_t>(entity.WorldId) << 32) ^ static_cast<size_t>(entity.EntityId);
  }
};
