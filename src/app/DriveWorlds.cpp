#include "app/DriveWorlds.h"

#include <fstream>

#include <nlohmann/json.hpp>

#include "core/Global.h"
#include "ecs/World.h"
#include "engine/Errors.h"
#include "engine/loop/Clock.h"
#include "worlds/WorldManager.h"

namespace App {
namespace {

using namespace Engine;
using namespace Norvec;
using Json = nlohmann::ordered_json;
using Words = Drive::Words;

World& findWorld(std::string_view slot) {
  static constexpr std::pair<std::string_view, int> slots[] = {
      {"game", Global::Worlds::GAME}, {"input", Global::Worlds::INPUT}, {"root", Global::Worlds::ROOT}};
  for (const auto& [name, number] : slots) {
    if (name != slot) continue;
    if (World* world = Managers::WorldManager::GetWorld(number)) return *world;
    throw InvalidOperationError(fmt::format("there is no {} world now", slot));
  }
  throw ArgumentError(fmt::format("there is no slot \"{}\"", slot));
}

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

bool isCalled(std::string_view full, std::string_view name) {
  if (!full.ends_with(name)) return false;
  return full.size() == name.size() || full[full.size() - name.size() - 1] == ':';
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

// The world's own components belong to the entity 0.
Json componentsOf(const World& world, int entityId, const ComponentEnum& types) {
  std::map<std::string, Json> components;  // by name, so that dumps of two builds compare
  types.ForEach([&](int index) {
    const ComponentType& type = ComponentType::At(index);
    Json value = Json::object();
    if (!type.isFlag) {
      ComponentPool& pool = *world.FindPool(type);
      value = toJson(type.value(), pool.At(pool.SlotOf(entityId)));
    }
    components.emplace(shortName(type), std::move(value));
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

std::vector<std::string> split(std::string_view names) {
  std::vector<std::string> parts;
  while (!names.empty()) {
    const size_t comma = std::min(names.find(','), names.size());
    parts.emplace_back(names.substr(0, comma));
    names.remove_prefix(std::min(comma + 1, names.size()));
  }
  return parts;
}

// Any of the component types that a name may mean.
ComponentEnum typesCalled(const std::string& name) {
  ComponentEnum types;
  for (const ComponentType* type : ComponentType::All())
    if (isCalled(type->name, name)) types.Add(type->index);
  if (types.IsEmpty()) throw ArgumentError(fmt::format("there is no component \"{}\"", name));
  return types;
}

bool overlap(const ComponentEnum& a, const ComponentEnum& b) {
  bool found = false;
  a.ForEach([&](int index) { found |= b.Has(index); });
  return found;
}

void expectEntities(const Words& words) {
  std::string slot = "game", comparison;
  std::vector<ComponentEnum> with, without;
  for (const std::string& word : std::span(words).subspan(2)) {
    const auto value = [&](std::string_view key) { return word.starts_with(key) ? word.substr(key.size()) : ""; };
    if (const std::string names = value("With="); !names.empty()) {
      for (const std::string& name : split(names)) with.push_back(typesCalled(name));
    } else if (const std::string others = value("Without="); !others.empty()) {
      for (const std::string& name : split(others)) without.push_back(typesCalled(name));
    } else if (const std::string other = value("slot="); !other.empty()) {
      slot = other;
    } else if (comparison = value("count"); comparison.empty()) {
      throw ArgumentError(fmt::format("\"{}\" is neither With=, Without=, slot= nor count", word));
    }
  }

  const World& world = findWorld(slot);
  int count = 0;
  world.ForEachEntity([&](Entity entity) {
    const ComponentEnum& enabled = world.Enabled(entity.EntityId);
    const auto has = [&](const ComponentEnum& types) { return overlap(types, enabled); };
    count +=
        world.IsEntityEnabled(entity.EntityId) && std::ranges::all_of(with, has) && std::ranges::none_of(without, has);
  });
  const size_t digits = comparison.find_first_of("0123456789");
  if (digits == comparison.npos) throw ArgumentError("a count is expected, as count>=4");
  const std::string sign = comparison.substr(0, digits);
  const int wanted = std::stoi(comparison.substr(digits));
  const bool holds = sign == ">="                  ? count >= wanted
                     : sign == "<="                ? count <= wanted
                     : sign == ">"                 ? count > wanted
                     : sign == "<"                 ? count < wanted
                     : sign == "==" || sign == "=" ? count == wanted
                                                   : false;
  if (!holds) throw Error(fmt::format("there are {}", count));
}

}  // namespace

void addWorldCommands(Drive& drive) {
  drive.AddLook("world", [&drive](const Words& words) {
    if (words.size() < 2) throw ArgumentError("a file is missing");
    const Json written = dump(findWorld(words.size() > 2 ? words[2] : "game"));
    std::ofstream(drive.GetOutput(words[1])) << written.dump(1) << '\n';
  });
  drive.AddLook("expect", [](const Words& words) {
    if (words.size() < 3 || words[1] != "entities") throw ArgumentError("entities are expected");
    expectEntities(words);
  });
}

}  // namespace App
