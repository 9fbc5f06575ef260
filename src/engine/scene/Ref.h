#pragma once
// Things that can be destroyed while others still know them, and the safe way to know them. Whoever keeps a scene
// object or a component for longer than a call keeps a `Ref<T>`: it reads as none from the moment the thing is gone.

#include <atomic>
#include <compare>
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <string_view>
#include <type_traits>

namespace Engine {

namespace Detail {

// Where handles look whether their thing is still there. Slots are used again, but never freed.
struct LifeSlot {
  std::atomic<uint64_t> serial = 0;
  LifeSlot* nextFree = nullptr;
};

[[noreturn]] void failOnNone(const char* type);
[[noreturn]] void failOnMortal(const char* type);

}  // namespace Detail

class Mortal {
 public:
  Mortal(const Mortal&) = delete;
  Mortal& operator=(const Mortal&) = delete;
  virtual ~Mortal();

  // False from the end of the destruction on, while the memory still stands until the end of the frame.
  bool IsAlive() const { return _slot->serial.load(std::memory_order_relaxed) == _serial; }
  // Counts everything ever created, in order.
  uint64_t GetSerial() const { return _serial; }

 protected:
  Mortal();
  void Expire();

 private:
  template <class>
  friend class Ref;

  Detail::LifeSlot* _slot;
  uint64_t _serial;
};

// A handle to a scene object, a component or a contract that a component implements. Two words and a number: copy it
// freely. Handles can be keys; their order is that in which the things were created.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* thing) {
    if (!thing) return;
    const Mortal* mortal;
    if constexpr (std::is_convertible_v<T*, const Mortal*>) {
      mortal = thing;
    } else {
      mortal = dynamic_cast<const Mortal*>(thing);
      if (!mortal) Detail::failOnMortal(typeid(T).name());
    }
    _thing = thing;
    _slot = mortal->_slot;
    _serial = mortal->_serial;
  }
  template <class U>
  requires(!std::same_as<U, T> && std::convertible_to<U*, T*>) Ref(const Ref<U>& other)
      : _thing(other._thing), _slot(other._slot), _serial(other._serial) {}

  // The thing, or nothing once it is gone.
  T* Get() const { return *this ? _thing : nullptr; }
  explicit operator bool() const { return _slot && _slot->serial.load(std::memory_order_relaxed) == _serial; }
  // Raise an error when there is nothing.
  T& operator*() const {
    if (!*this) Detail::failOnNone(typeid(Ref).name());
    return *_thing;
  }
  T* operator->() const { return &**this; }

  friend bool operator==(const Ref& a, const Ref& b) { return a._serial == b._serial; }
  friend auto operator<=>(const Ref& a, const Ref& b) { return a._serial <=> b._serial; }
  friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }
  friend bool operator==(const Ref& a, std::nullptr_t) { return !a; }

  uint64_t GetSerial() const { return _serial; }

 private:
  template <class>
  friend class Ref;

  T* _thing = nullptr;
  Detail::LifeSlot* _slot = nullptr;
  uint64_t _serial = 0;
};

// For fields that content may leave empty. A plain `Ref` there must be filled, or the file is refused.
//
//   Ref<Text> _name;
//   OptionalRef<Image> _image;  // else the one on its object
template <class T>
class OptionalRef : public Ref<T> {
 public:
  using Ref<T>::Ref;
  OptionalRef() = default;
  OptionalRef(const Ref<T>& other) : Ref<T>(other) {}
};

}  // namespace Engine

template <class T>
struct std::hash<Engine::Ref<T>> {
  size_t operator()(const Engine::Ref<T>& ref) const { return std::hash<uint64_t>{}(ref.GetSerial()); }
};
