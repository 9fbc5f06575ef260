#pragma once
// A fixed identity of 128 bits, by which a saved run finds something again: as a component, as a key, inside a value.
//
//   constexpr Guid SLOWNESS = Guid::Of("a2a4893b-cca7-4759-a42d-ec3eb963e723");

#include <compare>
#include <cstdint>
#include <string_view>

#include "engine/Errors.h"
#include "engine/ValueType.h"

namespace Core {

struct Guid {
  SAVED(Tuple)
  uint64_t first = 0, second = 0;

  // From 32 hexadecimal digits in either case; dashes between them are passed over.
  static constexpr Guid Of(std::string_view text) {
    Guid guid;
    int digits = 0;
    for (const char c : text) {
      if (c == '-') continue;
      const int digit = c >= '0' && c <= '9' ? c - '0' : (c | 32) >= 'a' && (c | 32) <= 'f' ? (c | 32) - 'a' + 10 : -1;
      if (digit < 0) throw Engine::ArgumentError("This is no identifier");
      uint64_t& half = digits++ < 16 ? guid.first : guid.second;
      half = half << 4 | static_cast<uint64_t>(digit);
    }
    if (digits != 32) throw Engine::ArgumentError("This is no identifier");
    return guid;
  }

  explicit operator bool() const { return first != 0 || second != 0; }
  auto operator<=>(const Guid&) const = default;
};

}  // namespace Core
