#include <gtest/gtest.h>

#include "combat/damage/AreaSystems.h"
#include "combat/knocks/Blocks.h"
#include "combat/knocks/KnockSystems.h"
#include "combat/projectiles/TraceSystems.h"
#include "console/UnitCounters.h"
#include "data/Catalogue.h"
#include "movement/MotionSystems.h"
#include "passives/ChargingSystem.h"
#include "save/ComponentNames.h"
#include "save/Formatter.h"
#include "session/shop/Inventory.h"
#include "session/spawning/SpawnSystem.h"
#include "sound/SoundManager.h"
#include "views/marks/Gradients.h"

namespace Save {
namespace {

using Engine::SavedAs;
using Engine::ValueKind;
using Engine::valueType;

std::string layoutOf(const ValueType& type);

std::string partName(const ValueType& type) {
  static const std::map<const ValueType*, std::string> shortNames = {
      {&valueType<Core::Num>(), "Pf"},     {&valueType<Core::NumInt>(), "Pi"},
      {&valueType<Core::NumBool>(), "Pb"}, {&valueType<Core::NumUint>(), "Pu"},
      {&valueType<Core::Num2>(), "P2"},    {&valueType<Entity>(), "L"},
      {&valueType<Engine::RowId>(), "R"},  {&valueType<glm::vec2>(), "v2"},
      {&valueType<glm::vec3>(), "v3"},     {&valueType<int32_t>(), "i"},
      {&valueType<float>(), "f"},          {&valueType<bool>(), "b"},
      {&valueType<std::string>(), "s"},    {&valueType<Core::Version>(), "Version"}};
  if (const auto found = shortNames.find(&type); found != shortNames.end()) return found->second;
  if (type.kind == ValueKind::List) {
    const ValueType& element = *type.element;
    if (element.saved.form != SavedAs::Entry) return "[" + partName(element) + "]";
    return "{" + partName(*element.fields[0].type) + ":" + partName(*element.fields[1].type) + "}";
  }
  std::string name(type.name);
  if (name.ends_with('>')) {
    const bool isWrapper = name.starts_with("std::") || name.find("UnmanagedEnum") != name.npos;
    name = isWrapper ? name.substr(name.find('<') + 1, name.find('>') - name.find('<') - 1)
                     : name.substr(0, name.find('<'));
  }
  return name.substr(name.rfind(':') + 1);
}

std::string layoutOf(const ValueType& type) {
  const size_t count = std::min<size_t>(type.saved.fields, type.fields.size());
  const bool isMap = type.saved.form == SavedAs::Map || (type.saved.form == SavedAs::ByCount && count > 1);
  std::string text(isMap ? "{" : "[");
  for (size_t i = 0; i < count; ++i)
    text += fmt::format("{}{}:{}", i > 0 ? " " : "", type.fields[i].name, partName(*type.fields[i].type));
  return text + (isMap ? "}" : "]");
}

TEST(Layouts, StayAsOldSavesHaveThem) {
#define LAYOUT(T, layout)                            \
  EXPECT_EQ(Engine::typeName<T>, #T);                \
  EXPECT_EQ(layoutOf(valueType<T>()), layout) << #T; \
  EXPECT_TRUE(Formatter::TryGet(valueType<T>())) << #T;
#include "Layouts.inc"
#undef LAYOUT
}

// What an entity can hold has a saved form, or says that it is left out, or belongs to a view or service that is built
// anew. Those are held by a pointer or handle.
TEST(Layouts, AreThereForAllComponents) {
  for (const auto* type : Norvec::ComponentType::All()) {
    const bool isHeldByPointer = type->value().name != type->name;
    if (!type->isSaved || isHeldByPointer) continue;
    EXPECT_TRUE(Formatter::TryGet(type->value())) << type->name;
    EXPECT_EQ(&componentOfName(savedName(*type)), type);
  }
}

// Saves made with another compiler or library know them by these.
TEST(ComponentNames, AreOurOwn) {
  using namespace Data::Components;
  EXPECT_EQ(savedName(Norvec::typeOf<std::string>()), "string");
  EXPECT_EQ(savedName(Norvec::typeOf<Systems::Blocked<Systems::ChargingSystem>>()),
            "Systems.Blocked`1[[Systems.ChargingSkillSystem, Systems]], Systems");
  EXPECT_EQ(savedName(Norvec::typeOf<Markable<glm::vec3, Velocity>>()),
            "Data.Components.Ecs.Markable`2[[float3],[Data.Components.Movement.Velocity, Data]], Data");
  for (const auto* type : Norvec::ComponentType::All())
    for (const char* foreign : {"std.", "glm."})
      EXPECT_EQ(savedName(*type).find(foreign), std::string::npos) << savedName(*type);
}

}  // namespace
}  // namespace Save
