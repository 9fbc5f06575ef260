#include "engine/scene/Editor.h"

namespace Engine {
namespace {

// By the last part of the name. Filled before main, from all folders, in no order that matters.
std::multimap<std::string_view, const ComponentClass*>& classes() {
  static std::multimap<std::string_view, const ComponentClass*> all;
  return all;
}

}  // namespace

const EditorField* ComponentClass::FindField(std::string_view wanted) const {
  for (const EditorField& field : fields)
    if (field.name == wanted) return &field;
  return nullptr;
}

const Operation* ComponentClass::FindOperation(std::string_view wanted) const {
  for (const Operation& operation : operations)
    if (operation.name == wanted) return &operation;
  return nullptr;
}

bool Detail::publishClass(const ComponentClass& type) {
  classes().emplace(shortName(type.name), &type);
  return true;
}

static std::vector<const ComponentClass*> findClasses(std::string_view name) {
  std::vector<const ComponentClass*> matches;
  const auto [begin, end] = classes().equal_range(shortName(name));
  for (auto it = begin; it != end; ++it) {
    const std::string_view whole = it->second->name;
    if (whole == name || whole.ends_with(fmt::format("::{}", name))) matches.push_back(it->second);
  }
  return matches;
}

const ComponentClass& findClass(std::string_view name) {
  const auto matches = findClasses(name);
  if (matches.size() == 1) return *matches[0];
  if (matches.empty()) throw KeyNotFoundError(fmt::format("there is no component \"{}\"", name));
  throw KeyNotFoundError(
      fmt::format("\"{}\" may be {} or {}: write more of the name", name, matches[0]->name, matches[1]->name));
}

const ComponentClass* tryFindClass(std::string_view name) {
  const auto matches = findClasses(name);
  return matches.size() == 1 ? matches[0] : nullptr;
}

}  // namespace Engine
