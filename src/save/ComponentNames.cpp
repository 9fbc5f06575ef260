#include "save/ComponentNames.h"

#include <map>

#include "engine/Errors.h"

namespace Save {
namespace {

// A C++ name taken apart: Data::Components::Limit<int>.
struct TypeName {
  std::string path;                         // "Data.Components.Limit"
  std::vector<std::string_view> arguments;  // "int"
};

TypeName takeApart(std::string_view name) {
  TypeName result;
  const size_t open = std::min(name.find('<'), name.size());
  for (size_t i = 0; i < open; ++i) {
    if (name[i] == ':') ++i;
    result.path += name[i] == ':' ? '.' : name[i];
  }
  int depth = 0;
  for (size_t i = open, start = open + 1; i < name.size(); ++i) {
    if (name[i] == '<') ++depth;
    if (name[i] == '>') --depth;
    if (!(depth == 1 && name[i] == ',') && !(depth == 0 && name[i] == '>')) continue;
    if (i > start) result.arguments.push_back(name.substr(start, i - start));
    start = i + 2;  // a comma and a blank
  }
  return result;
}

// What compilers and libraries name as they please, and what had another name when the first files were written.
constexpr std::pair<std::string_view, std::string_view> PLAIN_NAMES[] = {
    {Engine::typeName<std::string>, "string"},
    {Engine::typeName<glm::vec2>, "float2"},
    {Engine::typeName<glm::vec3>, "float3"},
    {"Systems::ChargingSystem", "Systems.ChargingSkillSystem, Systems"},
};

std::string toSavedName(std::string_view cppName) {
  for (const auto& [here, everywhere] : PLAIN_NAMES)
    if (cppName == here) return std::string(everywhere);
  const TypeName type = takeApart(cppName);
  if (type.path.ends_with(".shared_ptr")) return toSavedName(type.arguments.front());  // named after what it holds
  std::string name = type.path;
  if (!type.arguments.empty()) {
    name += fmt::format("`{}[", type.arguments.size());
    for (const std::string_view argument : type.arguments)
      name += (name.ends_with('[') ? "[" : ",[") + toSavedName(argument) + "]";
    name += ']';
  }
  // The module is named after the outermost namespace.
  const size_t dot = type.path.find('.');
  return dot == type.path.npos ? name : name + ", " + type.path.substr(0, dot);
}

}  // namespace

const std::string& savedName(const Norvec::ComponentType& type) {
  static const auto names = [] {
    std::vector<std::string> all;
    for (const auto* component : Norvec::ComponentType::All()) all.push_back(toSavedName(component->name));
    return all;
  }();
  return names[static_cast<size_t>(type.index)];
}

std::string simpleName(const Norvec::ComponentType& type) {
  const TypeName name = takeApart(type.name);
  const std::string last = name.path.substr(name.path.rfind('.') + 1);
  return name.arguments.empty() ? last : fmt::format("{}`{}", last, name.arguments.size());
}

const Norvec::ComponentType* tryComponentOfName(std::string_view name) {
  static const auto byName = [] {
    std::map<std::string_view, const Norvec::ComponentType*> types;
    for (const auto* type : Norvec::ComponentType::All()) types.emplace(savedName(*type), type);
    return types;
  }();
  const auto found = byName.find(name);
  return found == byName.end() ? nullptr : found->second;
}

const Norvec::ComponentType& componentOfName(std::string_view name) {
  if (const auto* type = tryComponentOfName(name)) return *type;
  throw Engine::KeyNotFoundError(fmt::format("There is no component type \"{}\"", name));
}

}  // namespace Save
