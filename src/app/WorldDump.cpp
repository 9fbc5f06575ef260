#include "app/WorldDump.h"

#include <nlohmann/json.hpp>

#include "engine/loop/Clock.h"

namespace App {

using namespace Engine;
using namespace Norvec;
using Json = nlohmann::ordered_json;

namespace {

// As short as it can be read back: 0.1 and not 0.10000000149.
Json floatToJson(float value) {
  if (!std::isfinite(value)) return fmt::format("{}", value);
  return std::stod(fmt::format("{}", value));
}

Json toJson(const ValueType& type, const void* value) {
  switch (type.kind) {
    case ValueKind::Bool:
      return *static_cast<const bool*>(value);
    case ValueKind::Integer:
      return type.ReadInteger(value);
    case ValueKind::Float:
      return floatToJson(*static_cast<const float*>(value));
    case ValueKind::Text:
      return *static_cast<const std::string*>(value);
    case ValueKind::Wrapped:
      return toJson(*type.element, type.at(value, 0));
    case ValueKind::Enumeration: {
      const int64_t number = type.ReadInteger(value);
      for (const auto& member : type.names)
        if (member.value == number) return std::string(member.name);
      return number;
    }
    case ValueKind::List: {
      Json list = Json::array();
      for (size_t i = 0, count = type.count(value); i < count; ++i)
        list.push_back(toJson(*type.element, type.at(value, i)));
      return list;
    }
    case ValueKind::Struct: {
      const bool isVector = type.name.starts_with("glm::");
      Json fields = isVector ? Json::array() : Json::object();
      for (const ValueField& field : type.fields) {
        Json written = toJson(*field.type, field.In(value));
        if (isVector) {
          fields.push_back(std::move(written));
        } else {
          fields[std::string(field.name)] = std::move(written);
        }
      }
      return fields;
    }
    case ValueKind::Opaque:
      break;
  }
  return nullptr;
}

// The last part of its name; two when another component ends the same.
const std::string& shortName(const ComponentType& type) {
  static const std::vector<std::string> names = [] {
    std::map<std::string_view, int> uses;
    const auto last = [](std::string_view full, size_t before) {
      const size_t colon = full.substr(0, full.find('<')).rfind(':', before);
      return colon == full.npos ? full : full.substr(colon + 1);
    };
    for (const ComponentType* one : ComponentType::All()) ++uses[last(one->name, std::string_view::npos)];
    std::vector<std::string> made;
    for (const ComponentType* one : ComponentType::All()) {
      const std::string_view name = last(one->name, std::string_view::npos);
      const size_t start = one->name.size() - name.size();
      made.emplace_back(uses[name] > 1 && start > 2 ? last(one->name, start - 3) : name);
    }
    return made;
  }();
  return names[static_cast<size_t>(type.index)];
}

}  // namespace

Json valueOf(const World& world, const ComponentType& type, int entityId) {
  if (type.isFlag) return Json::object();
  ComponentPool& pool = *world.FindPool(type);
  return toJson(type.value(), pool.At(pool.SlotOf(entityId)));
}

static Json componentsOf(const World& world, int entityId, const ComponentEnum& types) {
  std::map<std::string, Json> components;  // by name, so that dumps of two builds compare
  types.ForEach([&](int index) {
    const ComponentType& type = ComponentType::At(index);
    components.emplace(shortName(type), valueOf(world, type, entityId));
  });
  return components;
}

Json dump(const World& world) {
  ComponentEnum own;
  for (const ComponentType* type : world.PooledTypes())
    if (world.FindPool(*type)->Has(0)) own.Add(type->index);
  Json entities = Json::array();
  world.ForEachEntity([&](Entity entity) {
    entities.push_back({{"id", entity.EntityId},
                        {"enabled", world.IsEntityEnabled(entity.EntityId)},
                        {"components", componentsOf(world, entity.EntityId, world.Enabled(entity.EntityId))}});
  });
  return {{"time", std::stod(fmt::format("{:.3f}", Clock::time()))},
          {"world", componentsOf(world, 0, own)},
          {"entities", std::move(entities)}};
}

void print(Entity entity) {
  if (!entity.IsAlive()) return fmt::print(stderr, "it lives no longer\n");
  const World& world = *entity.GetWorld();
  fmt::print(stderr, "{}\n", componentsOf(world, entity.EntityId, world.Enabled(entity.EntityId)).dump(1));
}

}  // namespace App
