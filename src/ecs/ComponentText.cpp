/*
 * Walks the world's pooled types, writes a heading for each one that the entity has, and reads the
 * value through the run-time description of its type. textOf calls itself for nested values and
 * answers with a single piece of text, so only a struct at the top is spread over lines.
 */
#include "ecs/ComponentText.h"

#include "ecs/World.h"

namespace Norvec {
namespace {

using namespace Engine;

std::string textOf(const ValueType& type, const void* value) {
  switch (type.kind) {
    case ValueKind::Bool:
      return fmt::format("{}", *static_cast<const bool*>(value));
    case ValueKind::Integer:
    case ValueKind::Enumeration:
      return fmt::format("{}", type.ReadInteger(value));
    case ValueKind::Float:
      return fmt::format("{}", *static_cast<const float*>(value));
    case ValueKind::Text:
      return *static_cast<const std::string*>(value);
    case ValueKind::Wrapped:
      return textOf(*type.element, type.at(value, 0));
    case ValueKind::List:
      // The length alone: a list of three reads "3 of them".
      return fmt::format("{} of them", type.count(value));
    case ValueKind::Struct: {
      std::vector<std::string> fields;
      for (const ValueField& field : type.fields) fields.push_back(textOf(*field.type, field.In(value)));
      // Names are left out in nested structs: fields of 1 and 2 read "(1, 2)".
      return fmt::format("({})", fmt::join(fields, ", "));
    }
    case ValueKind::Opaque:
      break;
  }
  return "?";
}

}  // namespace

std::string describeComponents(Entity entity) {
  const World& world = *entity.GetWorld();
  std::string text;
  for (const ComponentType* type : world.PooledTypes()) {
    if (!entity.Has(*type)) continue;
    text += fmt::format("=== {} ===\n", type->name);
    // A flag has no value to read, so its heading is all there is.
    if (type->isFlag) continue;
    ComponentPool& pool = *world.FindPool(*type);
    const ValueType& kind = type->value();
    const void* value = pool.At(pool.SlotOf(entity.EntityId));
    if (kind.kind == ValueKind::Struct) {
      for (const ValueField& field : kind.fields)
        text += fmt::format("\t{}: {}\n", field.name, textOf(*field.type, field.In(value)));
    } else {
      text += fmt::format("\t{}\n", textOf(kind, value));
    }
  }
  return text;
}

}  // namespace Norvec
