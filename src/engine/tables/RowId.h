#pragma once
// Names one row of the game's content for good: components, profiles and saved runs keep rows by it.

#include <cstdint>
#include <string>
#include <string_view>

namespace Engine {

struct RowId {
  uint64_t first = 0;
  uint64_t second = 0;

  // The identifier that follows from a text, the same in every build: "Skill/fireball@2".
  static RowId Of(std::string_view text);

  // 22 characters: Base64 of the 16 bytes, lowest first, without the two padding characters.
  // Any other text gives the empty identifier.
  static RowId FromText(std::string_view text);
  std::string ToText() const;

  explicit operator bool() const { return first != 0 || second != 0; }
  bool operator==(const RowId&) const = default;
  auto operator<=>(const RowId&) const = default;
};

}  // namespace Engine
