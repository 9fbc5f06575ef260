#include "engine/scene/Needs.h"

namespace Engine {
namespace {

struct Entry {
  bool (*isMeant)(const Component& component);
  Needs::Ask ask;
};

// Filled before main, from all folders, in no order that matters.
std::vector<Entry>& entries() {
  static std::vector<Entry> all;
  return all;
}

}  // namespace

void Needs::Add(bool (*isMeant)(const Component& component), Ask ask) { entries().push_back({isMeant, ask}); }

void Needs::Check(const Component& component, const ContentValue& written, bool isFromTemplate) {
  for (const auto& [isMeant, ask] : entries())
    if (isMeant(component)) ask(Needs(component, written, isFromTemplate));
}

bool Needs::HasField(std::string_view name) const {
  const auto value = _written.Find(name);
  return value && !value->IsNull() && !(value->IsText() && value->AsText().empty()) &&
         !((value->IsList() || value->IsDictionary()) && value->Count() == 0);
}

bool Needs::LacksField(std::string_view name) const {
  return !HasField(name) && !(_isFromTemplate && !_written.Find(name));
}

void Needs::Fields(std::initializer_list<std::string_view> names) const {
  for (const std::string_view name : names)
    if (LacksField(name)) Fail(fmt::format("\"{}\" is missing", name));
}

}  // namespace Engine
