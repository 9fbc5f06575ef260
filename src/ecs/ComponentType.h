#pragma once
// The run-time description of a component type. The library works on these; its templates are thin fronts that pass
// `typeOf<T>()`. Every type that any code mentions enters the registry before the program starts.

#include <array>
#include <bit>
#include <cstdint>
#include <cstring>
#include <memory>
#include <span>
#include <string_view>

#include "engine/ValueType.h"

namespace Norvec {

class ComponentPool;
struct Entity;

// How the pools of a component type are set up. `ECS(1024, 4096)` inside a component declares it.
struct EcsSetup {
  int minCapacity = 0;            // components a new pool holds without growing
  int mappingAvgSize = 0;         // entities it knows without growing
  bool previousTracking = false;  // handlers of changes get the old value too
};

#define ECS(...) static constexpr ::Norvec::EcsSetup ecsSetup{__VA_ARGS__};

// How a component is kept. Plain values are kept as they are. A contract or class that a world owns is kept as a shared
// pointer; one that belongs to a scene object names its handle (`using Holder = Ref<IUnit>`). Both are read as `T&`.
template <class T>
struct HeldAs {
  using type = T;
};
template <class T>
requires(std::is_polymorphic_v<T> && !requires { typename T::Holder; }) struct HeldAs<T> {
  using type = std::shared_ptr<T>;
};
template <class T>
requires requires { typename T::Holder; }
struct HeldAs<T> {
  using type = typename T::Holder;
};
template <class T>
using Held = typename HeldAs<T>::type;

template <class T>
inline constexpr bool isPlain = std::is_same_v<Held<T>, T>;

// A component without fields, or with none but flags, is a flag: it has no value, it is there or not.
template <class T>
consteval bool isFlagType() {
  if constexpr (!std::is_class_v<T> || !isPlain<T>) {
    return false;
  } else if constexpr (std::is_empty_v<T> || !Engine::Reflected<T> || sizeof(T) > 8) {  // a flag takes one byte
    return std::is_empty_v<T>;
  } else {
    return []<size_t... I>(std::index_sequence<I...>) { return (isFlagType<Engine::FieldType<T, I>>() && ...); }
    (std::make_index_sequence<Engine::fieldCount<T>>());
  }
}

// A set of component types, one bit each.
class ComponentEnum {
 public:
  static constexpr int CAPACITY = 512;

  bool Has(int type) const { return _words[type / 64] >> (type % 64) & 1; }
  void Add(int type) { _words[type / 64] |= uint64_t{1} << (type % 64); }
  void Remove(int type) { _words[type / 64] &= ~(uint64_t{1} << (type % 64)); }
  void Put(int type, bool present) { present ? Add(type) : Remove(type); }
  void Clear() { _words.fill(0); }
  bool IsEmpty() const { return *this == ComponentEnum(); }

  template <class Visit>
  void ForEach(Visit&& visit) const {
    for (size_t i = 0; i < _words.size(); ++i)
      for (uint64_t rest = _words[i]; rest; rest &= rest - 1) visit(static_cast<int>(i * 64) + std::countr_zero(rest));
  }

  std::span<const uint64_t> Words() const { return _words; }
  ComponentEnum operator&(const ComponentEnum& other) const {
    ComponentEnum common;
    for (size_t i = 0; i < _words.size(); ++i) common._words[i] = _words[i] & other._words[i];
    return common;
  }
  bool operator==(const ComponentEnum&) const = default;

 private:
  std::array<uint64_t, CAPACITY / 64> _words{};
};

class ICopyProcessor;

// All that the library must know of a type to keep its values. Null functions: plain bytes will do.
struct ComponentTraits {
  std::string_view name;  // the full C++ name
  EcsSetup setup;
  bool isFlag;
  bool isCopiedAsBytes;  // whatever needs no destructor
  bool isSaved;          // false: a save has no trace of it
  size_t size;
  void (*construct)(void* at);  // the default value
  void (*reset)(void* value);   // to the default one, and only then lets go of what it held
  void (*assign)(void* to, const void* from);
  void (*swap)(void* a, void* b);
  void (*destroy)(void* value);
  std::shared_ptr<ICopyProcessor> (*makeCopyProcessor)();  // none for most types
  const Engine::ValueType& (*value)();                     // what the component holds; opaque for a pointer
  int (*messageType)();
};

class ComponentType : public ComponentTraits {
 public:
  explicit ComponentType(const ComponentTraits& traits);
  ComponentType(const ComponentType&) = delete;

  const int index;  // the type's bit in every set of components

  // Writes a copy of `held` (a Held<T>), as Entity::Set and Entity::SetDisabled do.
  void Set(Entity entity, const void* held, bool enabled) const;
  // Copies the component of one entity onto another one of its world; see ComponentCloner.
  void Copy(Entity from, Entity to, bool withProcessing) const;
  // Publishes the component on a world's bus, as a message.
  void Publish(int16_t worldId, const void* held) const;

  void Assign(void* to, const void* from) const { assign ? assign(to, from) : void(std::memmove(to, from, size)); }
  std::shared_ptr<void> MakeCopy(const void* held) const;

  static const ComponentType& At(int index) { return *All()[index]; }
  static std::span<const ComponentType* const> All();
};

template <class T>
struct ComponentManager {
  static const ComponentType type;
};

template <class T>
const ComponentType& typeOf();

}  // namespace Norvec
