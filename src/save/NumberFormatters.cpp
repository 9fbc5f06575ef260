// Identifiers, links and modifiable numbers.

#include "core/Version.h"
#include "data/ModifierManager.h"
#include "engine/Log.h"
#include "save/ComponentNames.h"
#include "save/Formatter.h"

namespace Save {
namespace {

using Core::ModifierValue;
using Core::UnmanagedParameter;
using Data::Modifier;
using Data::ModifierManager;

// Three numbers: id, world and version, all 0 for none. Of the dead the id alone stays, which tells one from another.
class LinkFormatter final : public FormatterOf<Entity> {
  // Only a link into the writer's own world can count as dead here; one into another world, or
  // written without a world, goes out unchanged. A dead link with id 7, world 2 and version 5
  // becomes 7, 0, 0.
  void WriteValue(ValueWriter& writer, const Entity& link) const override {
    const bool isDead = writer.world && link.WorldId == writer.world->WorldId && !link.IsAlive();
    const Entity saved = isDead ? Entity{.EntityId = link.EntityId} : link;
    writer.List(3);
    writer.Integer(saved.EntityId);
    writer.Integer(saved.WorldId);
    writer.Integer(saved.Version);
  }
  void ReadValue(ValueReader& reader, Entity& link) const override {
    const Entity saved = readSavedId(reader);
    // Set before the search, so that a link that isn't found ends up like a dead one: with its id
    // and no world. The members stand in the order version, world, id, the reverse of the file's.
    link = {0, 0, saved.EntityId};
    // Empty and dead links end here, so they can be read even where no `entities` are given.
    if (saved.WorldId == 0) return;
    if (!reader.entities) throw Engine::NotSupportedError("Links can only be read with their world");
    // The map leads from the identity in the file to the entity that stands for it now. A missing
    // one is logged and doesn't stop the loading.
    const auto found = reader.entities->find(saved);
    if (found == reader.entities->end()) {
      Engine::Log::error("Appropriate entity for EntityLink({}, {}, {}) isn't found. Possibly it wasn't serialized.",
                         saved.EntityId, saved.WorldId, saved.Version);
    } else {
      link = found->second;
    }
  }
};

class RowIdFormatter final : public FormatterOf<Engine::RowId> {
  void WriteValue(ValueWriter& writer, const Engine::RowId& id) const override { writer.Text(id.ToText()); }
  void ReadValue(ValueReader& reader, Engine::RowId& id) const override { id = Engine::RowId::FromText(reader.Text()); }
};

class VersionFormatter final : public FormatterOf<Core::Version> {
  void WriteValue(ValueWriter& writer, const Core::Version& version) const override {
    // An unset version becomes a nil, which `ReadValue` has to test for before it asks for a text.
    version ? writer.Text(version.ToText()) : writer.Nil();
  }
  void ReadValue(ValueReader& reader, Core::Version& version) const override {
    version = reader.TryNil() ? Core::Version() : Core::Version::FromText(reader.Text());
  }
};

// The amount is written as a modifiable number of its own.
void writeAmount(ValueWriter& writer, const ModifierValue& amount) {
  // Which alternative the amount holds isn't told here: `WriteModifier` writes its index earlier,
  // and `readAmount` depends on it.
  writer.List(1);
  std::visit([&](const auto& value) { write(writer, value); }, amount);
}

ModifierValue readAmount(ValueReader& reader, int64_t kind) {
  const size_t length = reader.List();
  ModifierValue amount;
  // The cases are the indices that `amount.index()` gave when writing. Reordering the alternatives
  // of `ModifierValue` would make old saves read as the wrong type, so a new one belongs at the
  // end with a case of its own.
  switch (kind) {
    case 0:
      amount = read<float>(reader);
      break;
    case 1:
      amount = read<int32_t>(reader);
      break;
    case 2:
      amount = read<glm::vec3>(reader);
      break;
    case 3:
      amount = read<bool>(reader);
      break;
    case 4:
      amount = read<glm::vec2>(reader);
      break;
    default:
      throw Engine::InvalidOperationError("The saved data is damaged: there is no such kind of modifier");
  }
  // Whatever follows the amount in its list is stepped over, so that the reader stands at the next
  // value: of a length of 3, two are skipped.
  for (size_t i = 1; i < length; ++i) reader.Skip();
  return amount;
}

// The base value, and the modifiers where there are any, the last one first.
template <class T>
class ParameterFormatter final : public FormatterOf<UnmanagedParameter<T>> {
  // True where `ModifierValue` has T as an alternative. Other numbers are read with their base
  // value alone.
  static constexpr bool canBeModified = std::is_constructible_v<ModifierValue, std::in_place_type_t<T>>;

  void WriteValue(ValueWriter& writer, const UnmanagedParameter<T>& number) const override {
    // What flies keeps the damage that it was shot with, whatever has become of the skill's modifiers since.
    UnmanagedParameter<T> renewed = number;
    // Done on the copy, because it would overwrite the very value that has to be compared. With a
    // base of 10, a modifier of +5 and a current value of 15, both agree, and base and modifier
    // are written. If the modifier is gone, the copy gives 10 against 15, and 15 is written as the
    // base with no modifiers.
    renewed.ApplyModifiers();
    const bool isCurrent = renewed.currentValue == number.currentValue;
    std::vector<const Modifier*> chain;
    // An empty link ends the loop at once, which leaves the chain empty for a value that is no
    // longer current. The step reads `chain.back()`, the modifier that the body has just added.
    for (Entity e = isCurrent ? number.modifierListHead : Entity(); e.IsAlive(); e = chain.back()->eNext)
      chain.push_back(&e.Get<Modifier>());
    writer.List(chain.empty() ? 1 : 2);
    write(writer, isCurrent ? number.baseValue : number.currentValue);
    if (chain.empty()) return;
    writer.List(chain.size());
    // A chain of A, B, C is written as C, B, A, and `ReadValue` restores them in the order of the
    // file. Both sides have to change together.
    for (auto modifier = chain.rbegin(); modifier != chain.rend(); ++modifier) WriteModifier(writer, **modifier);
  }

  static void WriteModifier(ValueWriter& writer, const Modifier& modifier) {
    // The number and order of these eight values are a contract with `ReadModifier`.
    writer.List(8);
    writer.Text(savedName(*modifier.place.component));
    // Stands before the amount, since the reader must know the type before it can read the value.
    writer.Int8(static_cast<int8_t>(modifier.amount.index()));
    write(writer, modifier.type);
    writer.Uint32(modifier.priority);
    writer.Int32(modifier.place.index);
    modifier.place.eHolder ? write(writer, modifier.place.eHolder) : writer.Nil();
    write(writer, modifier.eSource);
    writeAmount(writer, modifier.amount);
  }

  void ReadValue(ValueReader& reader, UnmanagedParameter<T>& number) const override {
    const size_t length = reader.List();
    if (length == 0) throw Engine::InvalidOperationError("Struct length mismatch.");
    // Starts afresh from the base, so no modifiers from before remain in the number.
    number = UnmanagedParameter<T>(read<T>(reader));
    if (length == 1) return;
    // Without a world there is nowhere to restore modifiers to. `Skip` passes over the whole list,
    // however deep, and the base value stays.
    if (!canBeModified || !reader.world) return reader.Skip();
    const size_t count = reader.List();
    for (size_t i = 0; i < count; ++i) ReadModifier(reader, number);
    // Only after the last modifier, so that the result rests on the whole chain.
    number.ApplyModifiers();
  }

  static void ReadModifier(ValueReader& reader, UnmanagedParameter<T>& number) {
    // For a T that `ModifierValue` can't hold, the body isn't compiled at all; its last call would
    // have no valid form.
    if constexpr (canBeModified) {
      readLength(reader, 8);
      Core::ModifierPlace place{};
      place.component = &componentOfName(reader.Text());
      const int64_t kind = reader.Integer();
      const auto type = read<Core::ModifierType>(reader);
      // Any number can be turned into the enum, so a value without a name is taken as damage
      // before it gets into the world.
      if (Engine::enumName(type).empty())
        throw Engine::InvalidOperationError("The saved data is damaged: there is no such type of modifier");
      const auto priority = read<uint32_t>(reader);
      place.index = read<int32_t>(reader);
      if (!reader.TryNil()) place.eHolder = read<Entity>(reader);
      const Entity eSource = read<Entity>(reader);
      const ModifierValue amount = readAmount(reader, kind);
      ModifierManager::Get().RestoreModifier(*reader.world, place, eSource, number.modifierListHead, type,
                                             ModifierValue(std::in_place_type<T>, number.baseValue), amount, priority);
    }
  }
};

template <class T>
void addParameter(FormatterTable& table) {
  table.emplace(&Engine::valueType<UnmanagedParameter<T>>(), std::make_unique<ParameterFormatter<T>>());
}

}  // namespace

Entity readSavedId(PackReader& reader) {
  readLength(reader, 3);
  // Declarators in one declaration are evaluated from left to right, which keeps the order of the
  // file. As arguments of one call they could be read in any order.
  const int64_t id = reader.Integer(), world = reader.Integer(), version = reader.Integer();
  const Entity saved{static_cast<int16_t>(version), static_cast<int16_t>(world), static_cast<int32_t>(id)};
  // The casts above can cut numbers short: a version of 70000 would become 4464 and might point to
  // another entity. Comparing with the full numbers catches this.
  if (saved.EntityId != id || saved.WorldId != world || saved.Version != version)
    throw Engine::InvalidOperationError("The saved data is damaged: there can't be such an entity");
  return saved;
}

void addNumberFormatters(FormatterTable& table) {
  table.emplace(&Engine::valueType<Entity>(), std::make_unique<LinkFormatter>());
  table.emplace(&Engine::valueType<Engine::RowId>(), std::make_unique<RowIdFormatter>());
  table.emplace(&Engine::valueType<Core::Version>(), std::make_unique<VersionFormatter>());
  addParameter<float>(table);
  addParameter<int32_t>(table);
  addParameter<uint32_t>(table);
  addParameter<bool>(table);
  addParameter<glm::vec2>(table);
}

}  // namespace Save
