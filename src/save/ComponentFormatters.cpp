// Components that are more than their fields.

#include "data/Markers.h"
#include "data/SceneLinks.h"
#include "engine/scene/Component.h"
#include "save/ComponentNames.h"
#include "save/Formatter.h"

namespace Save {
namespace {

using Data::Components::ClonePayloads;
using Data::Components::ScenoComponent;

// A set of component types: their names, for the types' bits are others in every process.
class ComponentEnumFormatter final : public FormatterOf<Norvec::ComponentEnum> {
  void WriteValue(ValueWriter& writer, const Norvec::ComponentEnum& components) const override {
    if (components.IsEmpty()) return writer.Nil();
    size_t count = 0;
    components.ForEach([&](int) { ++count; });
    writer.List(count);
    components.ForEach([&](int index) { writer.Text(savedName(Norvec::ComponentType::At(index))); });
  }
  void ReadValue(ValueReader& reader, Norvec::ComponentEnum& components) const override {
    components.Clear();
    if (reader.TryNil()) return;
    for (size_t left = reader.List(); left > 0; --left) components.Add(componentOfName(reader.Text()).index);
  }
};

// Three values in a row, without a list round them.
class ClonePayloadsFormatter final : public FormatterOf<ClonePayloads> {
  void WriteValue(ValueWriter& writer, const ClonePayloads& request) const override {
    write(writer, request.damage);
    write(writer, request.mult);
    write(writer, request.clonees);
  }
  void ReadValue(ValueReader& reader, ClonePayloads& request) const override {
    request.damage = read<Entity>(reader);
    request.mult = read<Core::Num>(reader);
    request.clonees = read<Engine::PooledList<Entity>>(reader);
    request.clonesCount = static_cast<int32_t>(request.clonees.size());
  }
};

// Of the scene object only what its view can't find out anew: [[class of the view, [faces left]]], [none] without a
// view, none when the object has gone.
class ScenoFormatter final : public FormatterOf<ScenoComponent> {
  void WriteValue(ValueWriter& writer, const ScenoComponent& link) const override {
    if (!link.object && link.savedView.empty()) return writer.Nil();
    writer.List(1);
    const auto* view = dynamic_cast<const Engine::Component*>(link.animator.Get());
    if (!view && link.savedView.empty()) return writer.Nil();
    writer.List(2);
    writer.Text(view ? view->GetClass().name : std::string_view(link.savedView));
    writer.List(1);
    writer.Bool(view ? link.animator->IsFlipped() : link.savedFlip);
  }
  void ReadValue(ValueReader& reader, ScenoComponent& link) const override {
    link = {};
    if (reader.TryNil()) return;
    readLength(reader, 1);
    if (reader.TryNil()) return;
    readLength(reader, 2);
    link.savedView = reader.Text();
    readLength(reader, 1);
    link.savedFlip = reader.Bool();
  }
};

}  // namespace

void addComponentFormatters(FormatterTable& table) {
  table.emplace(&Engine::valueType<Norvec::ComponentEnum>(), std::make_unique<ComponentEnumFormatter>());
  table.emplace(&Engine::valueType<ClonePayloads>(), std::make_unique<ClonePayloadsFormatter>());
  table.emplace(&Engine::valueType<ScenoComponent>(), std::make_unique<ScenoFormatter>());
}

}  // namespace Save
