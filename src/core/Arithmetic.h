/*
 * Chooses the way to compute by type at compile time, with separate branches for whole numbers,
 * for floating point and for the rest. A type without the operation still compiles, and
 * failOnMissing throws NotImplementedError once the call is made.
 */
#pragma once
// Arithmetic of gameplay numbers, the same on every machine: whole numbers wrap, a division by zero gives 0. Operations
// that a type doesn't have are an error when called.

#include <limits>
#include <type_traits>

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

#include <fmt/format.h>

#include "engine/Errors.h"
#include "engine/Reflection.h"

namespace Core {

// Leaves bool out, for which std::make_unsigned_t doesn't compile.
template <class T>
inline constexpr bool isWhole = std::is_integral_v<T> && !std::is_same_v<T, bool>;

template <class T>
[[noreturn]] void failOnMissing(std::string_view operation) {
  throw Engine::NotImplementedError(fmt::format("No {} for type '{}'", operation, Engine::typeName<T>));
}

template <class T>
T sum(T a, T b) {
  if constexpr (isWhole<T>) {
    // Added as unsigned, since signed overflow is undefined: for int32_t, 2147483647 + 1 gives
    // -2147483648.
    return static_cast<T>(static_cast<std::make_unsigned_t<T>>(a) + static_cast<std::make_unsigned_t<T>>(b));
  } else if constexpr (std::is_same_v<T, bool>) {
    failOnMissing<T>("sum");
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
    failOnMissing<T>("difference");
  }
}

template <class T>
T product(T a, T b) {
  if constexpr (isWhole<T>) {
    // Takes 64 bits, since two uint16_t would be promoted to int, where 65535 * 65535 overflows.
    return static_cast<T>(static_cast<uint64_t>(a) * static_cast<uint64_t>(b));
  } else if constexpr (std::is_floating_point_v<T>) {
    return a * b;
  } else {
    failOnMissing<T>("product");
  }
}

template <class T>
T quotient(T a, T b) {
  if constexpr (isWhole<T>) {
    if (b == 0) return 0;
    // The lowest int32_t divided by -1 doesn't fit, so it is negated with wrapping and stays
    // -2147483648.
    if (std::is_signed_v<T> && b == static_cast<T>(-1)) return difference(T{0}, a);
    return static_cast<T>(a / b);
  } else if constexpr (std::is_floating_point_v<T>) {
    return a / b;
  } else {
    failOnMissing<T>("quotient");
  }
}

}  // namespace Core
