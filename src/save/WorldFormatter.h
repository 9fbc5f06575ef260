#pragma once
// A whole world as one value: its entities with their components and links, and its own components. What views and
// services hold is left out; they build it anew.

#include "save/Formatter.h"

namespace Save {

void writeWorld(ValueWriter& writer, Norvec::World& world);

// A new world with the component `Restoring`, or null where none was saved. The world may be read on any thread and
// then handed on. Raises an error for damaged data.
std::shared_ptr<Norvec::World> readWorld(std::span<const uint8_t> bytes);

}  // namespace Save
