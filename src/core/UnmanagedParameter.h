#pragma once
// A gameplay number that anything may modify: a base value set by its owner, and the current value, which is the base
// with a chain of modifiers applied in the order of their priority. Reading it costs nothing; the chain is walked when
// the base or the chain changes. It owns nothing, so the components that hold it stay plain values. The modifiers are
// entities, kept by the modifier service.
//
//   modify<&RVOAgent::speed>(unit, ModifierType::Multiplicative, 0.5f, source);  // half as fast, by this source
//   unmodify<&RVOAgent::speed>(unit, source);
//   modify<&Shop::slots>(world, ModifierType::Additive, 1, source);              // a component of the world itself

#include <variant>

#include "core/Arithmetic.h"
#include "ecs/World.h"

namespace Core {

using Norvec::Entity;

// Base priorities are 100, 200, 300 and 100: sums, then products, then what sets the value outright.
ENUM(ModifierType, Additive, Multiplicative, Reset, AdditiveClamp)

using ModifierValue = std::variant<float, int32_t, glm::vec3, bool, glm::vec2>;  // the order is that of saved kinds

// Which number a modifier belongs to.
struct ModifierPlace {
  const Norvec::ComponentType* component;  // type of the component that holds the number
  int index;                               // the number's place among the fields of that component
  Entity eHolder;                          // the entity that holds the component; may be none
};

class IModifierManager {
 public:
  static constexpr uint32_t BASE_PRIORITY = 0;  // stands for the base priority of the modifier's type

  virtual ~IModifierManager() = default;
  // `parameter` is any value of the number's type. Links a modifier into the chain, which lives in the number's world.
  virtual Entity AddModifier(Norvec::World& world, const ModifierPlace& place, Entity eSource, Entity& eHead,
                             ModifierType type, const ModifierValue& parameter, const ModifierValue& amount,
                             uint32_t priority) = 0;
  // Takes the first modifier of that source out of the chain.
  virtual bool RemoveModifier(Entity eSource, Entity& eHead) = 0;
  virtual bool HasModifier(Entity eSource, Entity eHead) const = 0;
  virtual void Apply(Entity eHead, ModifierValue& value) const = 0;

  static inline IModifierManager* Instance = nullptr;  // installed once at start-up
};

template <class T>
class UnmanagedParameter {
 public:
  using ValueType = T;
  static constexpr bool CAN_BE_MODIFIED = std::is_constructible_v<ModifierValue, std::in_place_type_t<T>>;

  T baseValue{};
  T currentValue{};
  Entity modifierListHead;

  constexpr UnmanagedParameter() = default;
  constexpr UnmanagedParameter(T value) : baseValue(value), currentValue(value) {}
  // Refuses to compile. Its type is left open so that the compiler says so at the line that assigns.
  auto& operator=(const T&) {
    static_assert(sizeof(T) == 0,
                  "this would lose the number's modifiers: give it a new base by Set(), or bend it by modify()");
    return *this;
  }

  T Get() const { return currentValue; }
  T GetBase() const { return baseValue; }
  operator T() const { return currentValue; }

  void Set(T value) {
    baseValue = value;
    ApplyModifiers();
  }
  // Takes the other one's current value as base; its modifiers are neither shared nor copied.
  void Set(const UnmanagedParameter& other) { Set(other.Get()); }
  UnmanagedParameter Add(T value) { return Put(sum(baseValue, value)); }
  UnmanagedParameter Subtract(T value) { return Put(difference(baseValue, value)); }
  UnmanagedParameter Multiply(T value) { return Put(product(baseValue, value)); }
  UnmanagedParameter Divide(T value) { return Put(quotient(baseValue, value)); }

  void ApplyModifiers() {
    currentValue = baseValue;
    if constexpr (CAN_BE_MODIFIED) {
      if (!modifierListHead) return;
      ModifierValue value(std::in_place_type<T>, baseValue);
      IModifierManager::Instance->Apply(modifierListHead, value);
      currentValue = std::get<T>(value);
    }
  }

  // Two numbers are equal when their values are, whichever modifiers have led to them.
  auto Key() const {
    const struct { T current, base; } key{currentValue, baseValue};
    return key;
  }
  bool operator==(const UnmanagedParameter& other) const { return Engine::equal(*this, other); }

  template <class U>
  requires std::is_convertible_v<U, T>
  bool operator==(const U& value) const { return currentValue == static_cast<T>(value); }

  static void DescribeValue(Engine::ValueType& type) {
    type.kind = Engine::ValueKind::Wrapped;
    type.element = &Engine::valueType<T>();
    type.at = [](const void* self, size_t) -> const void* {
      return &static_cast<const UnmanagedParameter*>(self)->currentValue;
    };
  }

 private:
  UnmanagedParameter Put(T value) {
    Set(value);
    return *this;
  }
};

using Num = UnmanagedParameter<float>;
using NumInt = UnmanagedParameter<int32_t>;
using NumUint = UnmanagedParameter<uint32_t>;
using NumBool = UnmanagedParameter<bool>;
using Num2 = UnmanagedParameter<glm::vec2>;

// An enumeration inside a component or row, kept as its number. It has no modifiers.
template <class E>
class UnmanagedEnum {
 public:
  int32_t baseValue = 0;

  constexpr UnmanagedEnum() = default;
  constexpr UnmanagedEnum(E value) : baseValue(static_cast<int32_t>(value)) {}

  E Get() const { return static_cast<E>(baseValue); }
  E GetBase() const { return Get(); }
  operator E() const { return Get(); }
  void Set(E value) { baseValue = static_cast<int32_t>(value); }
  int32_t Key() const { return baseValue; }
  bool HasFlag(E flag) const { return (baseValue & static_cast<int32_t>(flag)) == static_cast<int32_t>(flag); }
  bool operator==(const UnmanagedEnum&) const = default;
  bool operator==(E value) const { return Get() == value; }

  static void DescribeValue(Engine::ValueType& type) {
    type.kind = Engine::ValueKind::Enumeration;
    type.names = Engine::valueType<E>().names;
  }
};

// The place of a field among those of its component, `statOf<&Health::max>`, counted from `firstKey` where that
// declares one. Saves know numbers by it.
template <auto Member>
inline constexpr int statOf = []<class C, class F>(F C::*) {
  return []<size_t... I>(std::index_sequence<I...>) {
    int place = 0;
    if constexpr (requires { C::firstKey; }) place = C::firstKey;
    int found = -1;
    ((static_cast<const void*>(Engine::Detail::fieldAddress<C, I>) ==
              static_cast<const void*>(&(Engine::Detail::imaginary<C>.value.*Member))
          ? found = place + static_cast<int>(I)
          : 0),
     ...);
    return found;
  }
  (std::make_index_sequence<Engine::fieldCount<C>>{});
}(Member);

namespace Detail {

template <class C, class F>
C componentOf(F C::*);

// An amount as the chain keeps it: of the number's type, except that fractions may scale whole numbers and that three
// values clamp a sum.
template <class T, class A>
ModifierValue amountFor(const A& amount) {
  if constexpr (requires { amount.Get(); }) {
    return amountFor<T>(amount.Get());
  } else if constexpr (std::is_arithmetic_v<A> && std::is_arithmetic_v<T> && !std::is_same_v<T, bool>) {
    using Kept = std::conditional_t<std::is_same_v<T, float> || std::is_floating_point_v<A>, float, int32_t>;
    return static_cast<Kept>(amount);
  } else {
    return ModifierValue(std::in_place_type<A>, amount);
  }
}

inline Norvec::World& worldOf(Entity holder) { return *holder.GetWorld(); }
inline Norvec::World& worldOf(Norvec::World& holder) { return holder; }
inline Entity entityOf(Entity holder) { return holder; }
inline Entity entityOf(const Norvec::World&) { return {}; }

}  // namespace Detail

// Bends a number of a unit, or of a component of the world itself; false where that component is missing. `source` is
// whoever causes it: it names the modifier when that is to be taken back, and may put several on one number. Nobody is
// told: notify where a change is watched.
template <auto Number, class Holder, class A>
bool modify(Holder&& holder, ModifierType type, const A& amount, Entity source,
            uint32_t priority = IModifierManager::BASE_PRIORITY) {
  using Component = decltype(Detail::componentOf(Number));
  Component* component = holder.template TryGet<Component>();
  if (!component) return false;
  auto& number = component->*Number;
  using T = typename std::remove_reference_t<decltype(number)>::ValueType;
  static_assert(std::remove_reference_t<decltype(number)>::CAN_BE_MODIFIED, "there are no modifiers for this type");
  const ModifierPlace place{&Norvec::typeOf<Component>(), statOf<Number>, Detail::entityOf(holder)};
  IModifierManager::Instance->AddModifier(Detail::worldOf(holder), place, source, number.modifierListHead, type,
                                          ModifierValue(std::in_place_type<T>), Detail::amountFor<T>(amount), priority);
  number.ApplyModifiers();
  return true;
}

// Takes back the first modifier that the source put on the number. False when there is none, or no such number any
// more.
template <auto Number, class Holder>
bool unmodify(Holder&& holder, Entity source) {
  auto* component = holder.template TryGet<decltype(Detail::componentOf(Number))>();
  if (!component) return false;
  auto& number = component->*Number;
  if (!number.modifierListHead || !IModifierManager::Instance->RemoveModifier(source, number.modifierListHead))
    return false;
  number.ApplyModifiers();
  return true;
}

template <auto Number, class Holder>
bool isModified(Holder&& holder, Entity source) {
  const auto* component = holder.template TryGet<decltype(Detail::componentOf(Number))>();
  return component && IModifierManager::Instance->HasModifier(source, (component->*Number).modifierListHead);
}

// Marks components whose numbers are there to be bent.
#define MODIFIABLE

}  // namespace Core
