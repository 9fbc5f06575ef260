#pragma once
// Arithmetic of gameplay numbers, the same on every machine: whole numbers wrap, a division by zero gives 0. Operations
// that a type doesn't have are an error when called.

#include <limits>
#include <type_traits>

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

#include "engine/Errors.h"

namespace Core {

template <class T>
inline constexpr bool isWhole = std::is_integral_v<T> && !std::is_same_v<T, bool>;

template <class T>
T sum(T a, T b) {
  if constexpr (isWhole<T>) {
    return static_cast<T>(static_cast<std::make_unsigned_t<T>>(a) + static_cast<std::make_unsigned_t<T>>(b));
  } else if constexpr (std::is_same_v<T, bool>) {
    throw Engine::NotImplementedError("No sum for type 'bool'");
  } else {
    return a + b;
  }
}

template <class T>
T difference(T a, T b) {
  if constexpr (isWhole<T>) {
    return static_cast<T>(static_cast<std::make_unsigned_t<T>>(a) - static_cast<std::make_unsigned_t<T>>(b));
  } else if constexpr (std::is_floating_point_v<T>) {
    return a - b;
  } else {
    throw Engine::NotImplementedError("No difference for this type");
  }
}

template <class T>
T product(T a, T b) {
  if constexpr (isWhole<T>) {
    return static_cast<T>(static_cast<uint64_t>(a) * static_cast<uint64_t>(b));
  } else if constexpr (std::is_floating_point_v<T>) {
    return a * b;
  } else {
    throw Engine::NotImplementedError("No product for this type");
  }
}

template <class T>
T quotient(T a, T b) {
  if constexpr (isWhole<T>) {
    if (b == 0) return 0;
    if (std::is_signed_v<T> && b == static_cast<T>(-1)) return difference(T{0}, a);
    return static_cast<T>(a / b);
  } else if constexpr (std::is_floating_point_v<T>) {
    return a / b;
  } else {
    throw Engine::NotImplementedError("No quotient for this type");
  }
}

}  // namespace Core
