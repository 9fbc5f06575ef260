#pragma once
// For whoever wants to look into a save: writes a world to a stream, and the same as JSON to "textsave.json" in the
// folder where the program was called.

#include <iosfwd>

#include "save/WorldFormatter.h"

namespace Save::ObjectPacker {

void Serialize(std::ostream& stream, Norvec::World& world);
std::shared_ptr<Norvec::World> Deserialize(std::istream& stream);

}  // namespace Save::ObjectPacker
