/*
 * Turns calls on records into a list of commands and plays it back later. A command names its
 * entity by an index into _entities, so changes can be noted for an entity whose entry is filled
 * in only when its creating command is played. Values wait in _values or _objects until then.
 * Execute takes the commands in turn and Apply sends each on to create an entity, or to change a
 * world or an entity. Clear then empties the lists and raises _recording, by which older records
 * are told apart.
 */
#include "ecs/EntityCommandRecorder.h"

#include "ecs/Assembly.h"
#include "ecs/ComponentCloner.h"
#include "engine/Log.h"

namespace Norvec {

using Kind = Detail::CommandKind;

const EntityRecord& EntityRecord::Enable() const {
  _recorder->Add(*this, Kind::Enable);
  return *this;
}

const EntityRecord& EntityRecord::Disable() const {
  _recorder->Add(*this, Kind::Disable);
  return *this;
}

void EntityRecord::Dispose() const { _recorder->Add(*this, Kind::Dispose); }

EntityRecord EntityRecord::CopyTo(ComponentCloner& cloner) const {
  // The source of a copy may itself be created by this recording, so its world is looked up when the copy is made.
  const EntityRecord copy = _recorder->AddEntity({});
  _recorder->Add(copy, Kind::Clone, nullptr, this, &cloner);
  return copy;
}

EntityRecord WorldRecord::CreateEntity() const {
  // The world's id is enough to find it at playback. Entity id 0 marks a record that is of no use
  // once this recording has been played.
  const EntityRecord created = _recorder->AddEntity({0, _worldId, 0});
  _recorder->Add(created, Kind::CreateEntity);
  return created;
}

EntityRecord EntityCommandRecorder::Record(Entity entity) { return AddEntity(entity); }

EntityRecord EntityCommandRecorder::AddEntity(Entity entity) {
  const std::scoped_lock guard(_lock);
  _entities.push_back(entity);
  return {this, entity, static_cast<int>(_entities.size()) - 1, _recording};
}

// Callers hold _lock already, and it is not recursive, so it must not be taken here. An index is
// good for one recording: an older record of an existing entity is entered again and gets a new
// one.
int EntityCommandRecorder::IndexOf(const EntityRecord& record) {
  if (record._recording == _recording) return record._index;
  // A handler has played the recording meanwhile.
  if (record._entity.EntityId == 0)
    throw Engine::InvalidOperationError("The recording that creates this entity was played already");
  _entities.push_back(record._entity);
  return static_cast<int>(_entities.size()) - 1;
}

void EntityCommandRecorder::Add(const EntityRecord& target, Kind kind, const ComponentType* type,
                                const EntityRecord* other, ComponentCloner* cloner) {
  const std::scoped_lock guard(_lock);
  const int entity = IndexOf(target);
  _commands.push_back({kind, entity, type, other ? static_cast<size_t>(IndexOf(*other)) : 0, cloner});
}

void EntityCommandRecorder::AddValue(const EntityRecord& target, Kind kind, const ComponentType& type,
                                     const void* held) {
  const std::scoped_lock guard(_lock);
  const int entity = IndexOf(target);
  size_t payload = _objects.size();
  if (type.isCopiedAsBytes) {
    payload = _values.size();
    // Rounded up to whole units, which keeps every value aligned: with units of 16 bytes, a value
    // of 20 takes (20 + 15) / 16 = 2.
    _values.resize(payload + (type.size + sizeof(std::max_align_t) - 1) / sizeof(std::max_align_t));
    std::memcpy(&_values[payload], held, type.size);
  } else {
    _objects.push_back(type.MakeCopy(held));
  }
  _commands.push_back({kind, entity, &type, payload});
}

void EntityCommandRecorder::Execute() {
  if (_isMaking) return;
  while (_next < _commands.size()) {
    // _next moves on before the command runs, so one that throws is not repeated and a nested call
    // starts behind it.
    const Command command = _commands[_next++];  // a copy, since handlers may record more
    Apply(command);
  }
  Clear();
}

void EntityCommandRecorder::Clear() {
  _commands.clear();
  _entities.clear();
  _values.clear();
  _objects.clear();
  _next = 0;
  ++_recording;
}

const void* EntityCommandRecorder::Payload(const Command& command) const {
  return command.type->isCopiedAsBytes ? static_cast<const void*>(&_values[command.payload])
                                       : _objects[command.payload].get();
}

// Execute returns at once while this runs: the new handle is not in _entities yet, so later
// commands for it would find nothing alive. Making takes the mark back even when creation throws.
// A world or source that has gone gives the empty handle, and entity changes recorded for it are
// skipped in turn.
Entity EntityCommandRecorder::Make(const Command& command) {
  struct Making {
    explicit Making(bool& making) : isMaking(making) { isMaking = true; }
    ~Making() { isMaking = false; }
    bool& isMaking;
  } const making(_isMaking);
  if (command.kind == Kind::CreateEntity) {
    World* world = World::Find(_entities[command.entity].WorldId);
    return world ? world->CreateEntity() : Entity();
  }
  const Entity source = _entities[command.payload];
  return source.IsAlive() ? source.CopyTo(*source.GetWorld(), *command.cloner) : Entity();
}

void EntityCommandRecorder::Apply(const Command& command) {
  switch (command.kind) {
    case Kind::CreateEntity:
    case Kind::Clone:
      return Create(command);
    case Kind::WorldSet:
    case Kind::WorldRemove:
      return ChangeWorld(command);
    default:
      ChangeEntity(command);
  }
}

void EntityCommandRecorder::Create(const Command& command) {
  const unsigned recording = _recording;
  const Entity made = Make(command);
  // The entry to be filled went with the old lists, and the index may lie beyond the end of the
  // new ones.
  if (recording != _recording) return;  // a handler has cleared it
  _entities[command.entity] = made;
  if (command.kind != Kind::CreateEntity) return;
  assemble(made, [&](Entity) {  // with all that was recorded in one breath
    // Ends at the first command for another index: after create A, set A, set A, set B, set A, the
    // first two sets are played in here and the other two by Execute.
    while (_next < _commands.size() && _commands[_next].entity == command.entity) {
      const Command next = _commands[_next++];
      Apply(next);
    }
  });
}

void EntityCommandRecorder::ChangeWorld(const Command& command) const {
  World* world = World::Find(_entities[command.entity].WorldId);
  if (!world) return;
  command.kind == Kind::WorldSet ? world->Set(*command.type, Payload(command)) : world->Remove(*command.type);
}

void EntityCommandRecorder::ChangeEntity(const Command& command) const {
  const Entity target = _entities[command.entity];
  // Kinds without a reference use the target itself, so that one check covers them all.
  const Entity reference = command.kind == Kind::SetSameAs ? _entities[command.payload] : target;
  if (!target.IsAlive() || !reference.IsAlive()) {
    // Disposing of what has gone already loses nothing, so it is skipped without a warning.
    if (command.kind != Kind::Dispose)
      Engine::Log::warning("{} is gone; a recorded change of {} is skipped",
                           (target.IsAlive() ? reference : target).ToText(),
                           command.type ? command.type->name : "its state");
    return;
  }
  switch (command.kind) {
    case Kind::Enable:
      target.Enable();
      break;
    case Kind::Disable:
      target.Disable();
      break;
    case Kind::Set:
      command.type->Set(target, Payload(command), true);
      break;
    case Kind::SetDisabled:
      command.type->Set(target, Payload(command), false);
      break;
    case Kind::SetSameAs:
      target.SetSameAs(*command.type, reference);
      break;
    case Kind::SetSameAsWorld:
      target.SetSameAsWorld(*command.type);
      break;
    case Kind::Remove:
      target.Remove(*command.type);
      break;
    case Kind::EnableT:
      target.Enable(*command.type);
      break;
    case Kind::DisableT:
      target.Disable(*command.type);
      break;
    case Kind::NotifyChanged:
      target.NotifyChanged(*command.type);
      break;
    case Kind::Dispose:
      target.Dispose();
      break;
    default:
      break;
  }
}

}  // namespace Norvec
