#pragma once
// How the values of a type are written to a save and read back. It follows from the type's own declaration: its fields,
// and `SAVED(…)` where that isn't enough. What has a form of its own stands in the other files named …Formatters.cpp.
//
//   ValueWriter writer;
//   write(writer, Health{50});   // 82 A3 "max" 91 CA 42 48 00 00 A7 "current" …

#include <unordered_map>

#include "ecs/World.h"
#include "save/MessagePack.h"

namespace Save {

using Engine::ValueType;
using Norvec::Entity;

class ValueWriter : public PackWriter {
 public:
  // The world that is being saved. Links to its dead entities are written without world and version.
  const Norvec::World* world = nullptr;
};

// Entities by the handle they had when they were saved.
using SavedEntities = std::unordered_map<Entity, Entity>;

class ValueReader : public PackReader {
 public:
  using PackReader::PackReader;

  // The world that is being read, and where the links in it lead. Without a world links can't be read.
  Norvec::World* world = nullptr;
  const SavedEntities* entities = nullptr;
};

class Formatter {
 public:
  virtual ~Formatter() = default;

  virtual void Write(ValueWriter& writer, const void* value) const = 0;
  // Into a value as it was constructed.
  virtual void Read(ValueReader& reader, void* value) const = 0;
  // What a field is when a save lacks it: zero, empty, none.
  virtual void Clear(void* value) const = 0;

  // Null when such values can't be saved. Decided once for each type; safe from any thread.
  static const Formatter* TryGet(const ValueType& type);
  static const Formatter& Get(const ValueType& type);
  template <class T>
  static const Formatter& Of() {
    static const Formatter& formatter = Get(Engine::valueType<T>());
    return formatter;
  }
};

template <class T>
void write(ValueWriter& writer, const T& value) {
  Formatter::Of<T>().Write(writer, &value);
}
template <class T>
T read(ValueReader& reader) {
  T value{};
  Formatter::Of<T>().Read(reader, &value);
  return value;
}

// One value and no more.
template <class T>
std::vector<uint8_t> pack(const T& value) {
  ValueWriter writer;
  write(writer, value);
  return std::move(writer.bytes);
}
template <class T>
T unpack(std::span<const uint8_t> bytes) {
  ValueReader reader(bytes);
  return read<T>(reader);
}

// For types with a form of their own.
template <class T>
class FormatterOf : public Formatter {
 public:
  virtual void WriteValue(ValueWriter& writer, const T& value) const = 0;
  virtual void ReadValue(ValueReader& reader, T& value) const = 0;

  void Write(ValueWriter& writer, const void* value) const final { WriteValue(writer, *static_cast<const T*>(value)); }
  void Read(ValueReader& reader, void* value) const final { ReadValue(reader, *static_cast<T*>(value)); }
  void Clear(void* value) const final { *static_cast<T*>(value) = T{}; }
};

// The formatters that are written by hand, by type.
using FormatterTable = std::unordered_map<const ValueType*, std::unique_ptr<Formatter>>;
void addNumberFormatters(FormatterTable& table);
void addContractFormatters(FormatterTable& table);
void addComponentFormatters(FormatterTable& table);

// One part of a value that is written as a list or map.
struct ValuePart {
  std::string_view name;
  const Formatter* formatter;
  void* value;
};
void readParts(ValueReader& reader, std::span<const ValuePart> parts, bool byName);

// Raises an error unless the next value is a list of that length.
void readLength(PackReader& reader, size_t length);
// An entity's handle as it was when the world was saved.
Entity readSavedId(PackReader& reader);

}  // namespace Save
