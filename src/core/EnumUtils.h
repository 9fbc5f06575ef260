#pragma once
// Reads, writes and walks values of enumerations that know their names, flags joined by a separator included.

#include <algorithm>
#include <bit>
#include <charconv>
#include <string>
#include <string_view>
#include <vector>

#include <fmt/format.h>

#include "engine/Enum.h"
#include "engine/Errors.h"
#include "engine/Reflection.h"
#include "engine/scene/Asset.h"

namespace Core {

template <Engine::NamedEnum E>
constexpr uint32_t bitsOf(E value) {
  return static_cast<uint32_t>(value);
}

namespace Detail {

constexpr char lower(char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 'a' - 'A') : c; }

inline bool isSameName(std::string_view a, std::string_view b, bool ignoreCase) {
  return ignoreCase ? std::ranges::equal(a, b, {}, lower, lower) : a == b;
}

template <class E>
std::string_view nameOf() {
  return Engine::shortName(Engine::typeName<E>);
}

template <class E>
uint32_t readBits(std::string_view text, bool ignoreCase) {
  for (const auto& member : Engine::enumMembers<E>)
    if (isSameName(member.name, text, ignoreCase)) return bitsOf(member.value);
  int32_t number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  return error == std::errc() && end == text.data() + text.size() ? static_cast<uint32_t>(number) : 0;
}

}  // namespace Detail

// Members' names or numbers, joined by commas or the separator, blanks around them allowed. Others count as 0.
template <Engine::NamedEnum E>
E ToEnum(std::string_view text, char separator = ',', bool ignoreCase = false) {
  const char separators[] = {separator, ','};
  uint32_t all = 0;
  for (size_t end = 0; end != text.npos;) {
    end = text.find_first_of(std::string_view(separators, 2));
    all |= Detail::readBits<E>(Engine::Detail::trimmed(text.substr(0, end)), ignoreCase);
    if (end != text.npos) text.remove_prefix(end + 1);
  }
  return static_cast<E>(all);
}

// The members whose bits are all set, in the order of their declaration, without an empty one.
template <Engine::NamedEnum E>
std::vector<E> ToArray(E flags) {
  std::vector<E> set;
  for (const auto& member : Engine::enumMembers<E>)
    if (bitsOf(member.value) != 0 && (bitsOf(flags) & bitsOf(member.value)) == bitsOf(member.value))
      set.push_back(member.value);
  return set;
}

// The bits that are set, lowest first, among those that a member names.
template <Engine::NamedEnum E>
std::vector<E> ToBitFlags(E flags) {
  std::vector<E> set;
  for (const E value : ToArray(flags))
    if (std::has_single_bit(bitsOf(value))) set.push_back(value);
  std::sort(set.begin(), set.end(), [](E a, E b) { return bitsOf(a) < bitsOf(b); });
  return set;
}

// The member's name, or the names of the flags "Ice, Aoe", or else the number.
template <Engine::NamedEnum E>
std::string ToString(E value) {
  if (const std::string_view name = Engine::enumName(value); !name.empty()) return std::string(name);
  uint32_t missing = bitsOf(value);
  std::string names;
  for (const E flag : ToBitFlags(value)) {
    names += (names.empty() ? "" : ", ") + std::string(Engine::enumName(flag));
    missing &= ~bitsOf(flag);
  }
  return missing == 0 && !names.empty() ? names : std::to_string(static_cast<int32_t>(value));
}

template <Engine::NamedEnum E>
std::string ToLowerCaseString(E value) {
  std::string name = ToString(value);
  std::ranges::transform(name, name.begin(), Detail::lower);
  return name;
}

// The member with this number, or else the nearest one below it.
template <Engine::NamedEnum E>
E FloorEnum(int32_t value) {
  const E* best = nullptr;
  for (const auto& member : Engine::enumMembers<E>)
    if (static_cast<int32_t>(member.value) <= value && (!best || member.value > *best)) best = &member.value;
  if (!best) throw Engine::OutOfRangeError(fmt::format("Value {} is outside of {} range", value, Detail::nameOf<E>()));
  return *best;
}

// The nearest member above this number.
template <Engine::NamedEnum E>
E NextEnum(int32_t value) {
  const E* best = nullptr;
  for (const auto& member : Engine::enumMembers<E>)
    if (static_cast<int32_t>(member.value) > value && (!best || member.value < *best)) best = &member.value;
  if (!best) throw Engine::OutOfRangeError(fmt::format("There is no {} value next to {}", Detail::nameOf<E>(), value));
  return *best;
}

}  // namespace Core
