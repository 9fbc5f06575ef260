#include "ecs/EntityCommandRecorder.h"

#include "ecs/ComponentCloner.h"
#include "engine/Log.h"

namespace Norvec {

const EntityRecord& EntityRecord::Enable() const {
  _recorder->Add({EntityCommandRecorder::Kind::Enable, _index});
  return *this;
}

const EntityRecord& EntityRecord::Disable() const {
  _recorder->Add({EntityCommandRecorder::Kind::Disable, _index});
  return *this;
}

void EntityRecord::Dispose() const { _recorder->Add({EntityCommandRecorder::Kind::Dispose, _index}); }

EntityRecord EntityRecord::CopyTo(ComponentCloner& cloner) const {
  // The source of a copy may itself be created by this recording, so its world is looked up when the copy is made.
  const EntityRecord copy(_recorder, _recorder->AddEntity({}));
  _recorder->Add({EntityCommandRecorder::Kind::Clone, copy._index, nullptr, static_cast<size_t>(_index), &cloner});
  return copy;
}

EntityRecord WorldRecord::CreateEntity() const {
  const int index = _recorder->AddEntity({0, _worldId, 0});
  _recorder->Add({EntityCommandRecorder::Kind::CreateEntity, index});
  return {_recorder, index};
}

EntityRecord EntityCommandRecorder::Record(Entity entity) { return {this, AddEntity(entity)}; }

int EntityCommandRecorder::AddEntity(Entity entity) {
  const std::scoped_lock guard(_lock);
  _entities.push_back(entity);
  return static_cast<int>(_entities.size()) - 1;
}

void EntityCommandRecorder::Add(const Command& command) {
  const std::scoped_lock guard(_lock);
  _commands.push_back(command);
}

void EntityCommandRecorder::Execute() {
  while (_next < _commands.size()) {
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
}

const void* EntityCommandRecorder::Payload(const Command& command) const {
  return command.type->isCopiedAsBytes ? static_cast<const void*>(&_values[command.payload])
                                       : _objects[command.payload].get();
}

void EntityCommandRecorder::Apply(const Command& command) {
  Entity& entity = _entities[command.entity];
  if (command.kind == Kind::CreateEntity) {
    World* world = World::Find(entity.WorldId);
    if (!world) return;
    const Entity created = world->CreateEntity();
    _entities[command.entity] = created;
    return;
  }
  if (command.kind == Kind::Clone) {
    const Entity source = _entities[command.payload];
    if (!source.IsAlive()) return;
    const Entity copy = source.CopyTo(*source.GetWorld(), *command.cloner);
    _entities[command.entity] = copy;
    return;
  }
  const Entity target = entity;
  if (!target.IsAlive()) {
    if (command.kind != Kind::Dispose)
      Engine::Log::warning("{} is gone; a recorded change of {} is skipped", target.ToText(),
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
      target.SetSameAs(*command.type, _entities[command.payload]);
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
