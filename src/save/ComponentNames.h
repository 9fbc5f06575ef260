#pragma once
// The names by which saves know component types: "Data.Components.Health, Data", and for one with arguments
// "Data.Components.Limit`1[[int]], Data". They never change.

#include "ecs/ComponentType.h"

namespace Save {

const std::string& savedName(const Norvec::ComponentType& type);
// "Health", "Limit`1": the last part alone, without arguments.
std::string simpleName(const Norvec::ComponentType& type);
// Null for an unknown name.
const Norvec::ComponentType* tryComponentOfName(std::string_view name);
// Raises an error for one.
const Norvec::ComponentType& componentOfName(std::string_view name);

}  // namespace Save
