/*
 * Packs a world into memory and writes the bytes to a stream, or reads a stream to its end and
 * builds a world from it. The format itself is left to `writeWorld` and `readWorld`.
 */
#include "save/ObjectPacker.h"

#include <fstream>
#include <iterator>

#include "engine/Log.h"

namespace Save {

using Engine::Log::message;

void ObjectPacker::Serialize(std::ostream& stream, Norvec::World& world) {
  message("Serialization has started.");
  ValueWriter writer;
  writeWorld(writer, world);
  stream.write(reinterpret_cast<const char*>(writer.bytes.data()), static_cast<std::streamsize>(writer.bytes.size()));
  message("Serialization has finished.");
  message("Converting...");
  // Replaces the text of an earlier call. `Deserialize` never reads it.
  std::ofstream("textsave.json") << toJson(writer.bytes);
}

std::shared_ptr<Norvec::World> ObjectPacker::Deserialize(std::istream& stream) {
  message("Deserialization has started.");
  // Takes the bytes unformatted, so that none is dropped as white space.
  const std::vector<char> read{std::istreambuf_iterator(stream), {}};
  auto world = readWorld({reinterpret_cast<const uint8_t*>(read.data()), read.size()});
  message("Deserialization has finished.");
  return world;
}

}  // namespace Save
