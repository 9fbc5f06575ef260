#pragma once
// Makes entities of rows in a world of their own, and tells what they consist of.

#include <fstream>
#include <set>

#include <gtest/gtest.h>

#include "assets/EntityFacade.h"
#include "assets/Passives.h"
#include "data/Markers.h"
#include "data/Projectiles.h"
#include "data/Shop.h"
#include "database/Database.h"
#include "ecs/EntityContainers.h"
#include "engine/Log.h"

namespace DataAccess {

// "Marker<Unit>" of "Data::Components::Marker<Data::Unit>".
inline std::string shortName(std::string_view name) {
  std::string text(name);
  for (size_t end; (end = text.find("::")) != std::string::npos;) {
    const size_t before = text.find_last_of("<, ", end);
    const size_t begin = before == std::string::npos ? 0 : before + 1;
    text.erase(begin, end + 2 - begin);
  }
  return text;
}

inline std::string nameOf(RowId id) {
  for (const char* table : {"Skill", "Unit", "Unlock"})
    if (const auto* row = Database::repository().FindTable(table)->Find(id))
      return static_cast<const Database::Row*>(row)->name();
  return "?";
}

inline std::string describe(const Engine::ValueType& type, const void* value) {
  using Engine::ValueKind;
  std::string text;
  switch (type.kind) {
    case ValueKind::Bool:
      return *static_cast<const bool*>(value) ? "true" : "false";
    case ValueKind::Integer:
      return std::to_string(type.ReadInteger(value));
    case ValueKind::Float:
      return fmt::format("{:g}", *static_cast<const float*>(value));
    case ValueKind::Text:
      return *static_cast<const std::string*>(value);
    case ValueKind::Enumeration: {
      const auto number = static_cast<int32_t>(type.ReadInteger(value));
      const auto member = std::ranges::find(type.names, number, &Engine::EnumMember<int32_t>::value);
      return member == type.names.end() ? std::to_string(number) : std::string(member->name);
    }
    case ValueKind::Struct:
      if (&type == &Engine::valueType<RowId>()) return nameOf(*static_cast<const RowId*>(value));
      for (const Engine::ValueField& field : type.fields)
        text += (text.empty() ? "" : " ") + describe(*field.type, field.In(value));
      return text;
    case ValueKind::List:
      for (size_t i = 0; i < type.count(value); ++i)
        text += (i == 0 ? "" : ", ") + describe(*type.element, type.at(value, i));
      return "[" + text + "]";
    case ValueKind::Wrapped:
      return describe(*type.element, type.at(value, 0));
    case ValueKind::Opaque:
      break;
  }
  return "?";
}

using Lines = std::set<std::string>;

// An entity's components, each with its values; those switched off stand in brackets.
inline Lines componentsOf(Entity entity, const Lines& leftOut) {
  Lines lines;
  for (const Norvec::ComponentType* type : Norvec::ComponentType::All()) {
    if (!entity.Has(*type) || leftOut.contains(shortName(type->name))) continue;
    std::string line = shortName(type->name);
    if (!type->isFlag) line += " " + describe(type->value(), entity.Get(*type));
    lines.insert(entity.IsEnabled(*type) ? line : "(" + line + ")");
  }
  return lines;
}

// All but what ties it to its surroundings: owner, links, identifiers.
inline std::string describe(Entity entity) {
  std::string text;
  for (const std::string& line :
       componentsOf(entity, {"Owner", "ChildSkill", "Skill", "RowId", "ScenoComponent", "IDamageBridge"}))
    text += line + "\n";
  return text;
}

struct FactoriesTest : testing::Test {
  FactoriesTest() {
    world.Set(LevelInfo{"1", "3"});
    world.Set(Components::Shopping::Shop{.pointsPerLevel = 4});
  }
  static void Use(const std::filesystem::path& folder) {
    for (const auto& mistake : Database::Load(folder)) ADD_FAILURE() << mistake.ToText();
    Database::InitUnmanagedParameters();
  }

  Entity MakeOwner(uint32_t side) {
    const Entity eOwner = world.CreateEntity();
    eOwner.Set(TargetType{side});
    if (side == TargetType::PLAYER) eOwner.Set<PlayerComponent>();
    return eOwner;
  }
  std::vector<Entity> ChildrenOf(Entity eSkill) {
    std::vector<Entity> children;
    world.ForEachEntity([&](Entity entity) {
      if (entity.Has<ChildSkill>() && entity.Get<ChildSkill>().parent == eSkill) children.push_back(entity);
    });
    return children;
  }

  World world;
  Engine::SceneObject& original = Engine::CreateObject("unit");
};

// Rows of their own for the cases that the content doesn't have.
struct SmallFactoriesTest : FactoriesTest {
  ~SmallFactoriesTest() override { std::filesystem::remove_all(folder); }

  void Use(std::initializer_list<std::pair<std::string, std::string>> files) {
    std::filesystem::create_directories(folder);
    for (const auto& [table, rows] : files) std::ofstream(folder / (table + ".json")) << rows;
    FactoriesTest::Use(folder);
  }
  Entity MakeSkill(std::string_view name, uint32_t side = TargetType::PLAYER) {
    return EntityFacade::GetSkill(world, name, 1, MakeOwner(side), 0);
  }

  const std::filesystem::path folder = std::filesystem::temp_directory_path() / fmt::format("factories-{}", getpid());
};

}  // namespace DataAccess
