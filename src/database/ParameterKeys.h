#pragma once
// Which named parameters a row may have, by what it does. The factories read exactly these.

#include <span>

#include "database/Tables.h"

namespace Database {

struct ParameterKey {
  enum Kind { Float, Int, Bool, Float2, Word, SkillId };

  std::string_view name;
  bool isRequired = false;
  Kind kind = Float;
  std::string_view table = {};                                // where a Word names a row
  std::span<const Engine::EnumMember<int32_t>> members = {};  // where it names members, joined by '|'
};

using ParameterKeys = std::vector<ParameterKey>;

const ParameterKeys& parametersOf(Mechanic mechanic);
const ParameterKeys& parametersOf(LocatorType locator);
const ParameterKeys& parametersOf(UnlockMechanic mechanic);
const ParameterKeys& parametersOfDrop(std::string_view name);

}  // namespace Database
