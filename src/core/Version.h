#pragma once
// The version of the application: two to four numbers, "1.0.0". A missing number is lower than any other.

#include <array>
#include <charconv>
#include <string>

#include "engine/Errors.h"

namespace Core {

struct Version {
  std::array<int32_t, 4> numbers{-1, -1, -1, -1};

  static Version FromText(std::string_view text) {
    Version version;
    size_t count = 0;
    const char* at = text.data();
    const char* const end = at + text.size();
    while (count < version.numbers.size()) {
      const auto [next, error] = std::from_chars(at, end, version.numbers[count]);
      if (error != std::errc() || version.numbers[count] < 0) break;
      ++count;
      if (next == end && count >= 2) return version;
      if (next == end || *next != '.') break;
      at = next + 1;
    }
    throw Engine::ArgumentError("\"" + std::string(text) + "\" is not a version");
  }

  // Empty for no version.
  std::string ToText() const {
    std::string text;
    for (const int32_t number : numbers)
      if (number >= 0) text += (text.empty() ? "" : ".") + std::to_string(number);
    return text;
  }

  explicit operator bool() const { return numbers[0] >= 0; }
  auto operator<=>(const Version&) const = default;
};

}  // namespace Core
