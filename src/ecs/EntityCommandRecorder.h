#pragma once
// Changes noted down now and made later, in the order in which they were recorded. Entities can be created inside a
// recording and written to before they exist. Recording is safe from several threads; playback runs on the world's own.
//
//   recorder.Record(entity).Set(Burning{…}).Remove<Frozen>();
//   recorder.Record(world).CreateEntity().Set(Projectile{…});
//   recorder.Execute();

#include <memory>
#include <mutex>
#include <vector>

#include "ecs/World.h"

namespace Norvec {

class EntityCommandRecorder;

namespace Detail {
enum class CommandKind : uint8_t {
  CreateEntity,
  WorldSet,
  WorldRemove,
  Enable,
  Disable,
  Set,
  SetDisabled,
  SetSameAs,
  SetSameAsWorld,
  Remove,
  EnableT,
  DisableT,
  NotifyChanged,
  Clone,
  Dispose,
};
}

// An entity inside a recording. That of an entity created by the recording is valid until this has been played.
class EntityRecord {
 public:
  const EntityRecord& Enable() const;
  const EntityRecord& Disable() const;
  template <class T>
  const EntityRecord& Set(const T& value) const requires isPlain<T>;
  template <class T>
  const EntityRecord& Set() const;
  template <class T>
  const EntityRecord& Set(Held<T> holder) const requires(!isPlain<T>);
  template <class T>
  const EntityRecord& SetDisabled(const T& value = {}) const;
  template <class T>
  const EntityRecord& SetSameAs(const EntityRecord& reference) const;
  template <class T>
  const EntityRecord& SetSameAsWorld() const;
  template <class T>
  const EntityRecord& Remove() const;
  template <class T>
  const EntityRecord& Enable() const;
  template <class T>
  const EntityRecord& Disable() const;
  template <class T>
  const EntityRecord& NotifyChanged() const;
  void Dispose() const;
  // The copy, as Entity::CopyTo makes it.
  EntityRecord CopyTo(ComponentCloner& cloner) const;

 private:
  friend class EntityCommandRecorder;
  friend class WorldRecord;
  EntityRecord(EntityCommandRecorder* recorder, Entity entity, int index, unsigned recording)
      : _recorder(recorder), _entity(entity), _index(index), _recording(recording) {}

  EntityCommandRecorder* _recorder;
  Entity _entity;  // as it was recorded
  int _index;
  unsigned _recording;
};

class WorldRecord {
 public:
  EntityRecord CreateEntity() const;
  template <class T>
  const WorldRecord& Set(const T& value = {}) const requires isPlain<T>;
  template <class T>
  const WorldRecord& Remove() const;

 private:
  friend class EntityCommandRecorder;
  WorldRecord(EntityCommandRecorder* recorder, int16_t worldId) : _recorder(recorder), _worldId(worldId) {}

  EntityCommandRecorder* _recorder;
  int16_t _worldId;
};

class EntityCommandRecorder {
 public:
  WorldRecord Record(const World& world) { return {this, world.WorldId}; }
  EntityRecord Record(Entity entity);

  // Makes the changes. Those for an entity that has gone meanwhile are skipped. When one fails its error passes on, and
  // the next call goes on behind it. Called again by a handler, it plays on from where it is; but not while an entity
  // is being made, whose changes have to wait until it is complete.
  void Execute();
  void Clear();
  bool IsEmpty() const { return _commands.empty(); }

 private:
  friend class EntityRecord;
  friend class WorldRecord;

  using Kind = Detail::CommandKind;
  struct Command {
    Kind kind;
    int entity;                           // index of the entity it acts on, or of a handle to its world alone
    const ComponentType* type = nullptr;  // of the component it concerns
    size_t payload = 0;                   // where the value lies; or the index of the other entity
    ComponentCloner* cloner = nullptr;
  };

  EntityRecord AddEntity(Entity entity);
  void Add(const EntityRecord& target, Kind kind, const ComponentType* type = nullptr,
           const EntityRecord* other = nullptr, ComponentCloner* cloner = nullptr);
  void AddValue(const EntityRecord& target, Kind kind, const ComponentType& type, const void* held);
  int IndexOf(const EntityRecord& record);
  void Apply(const Command& command);
  void Create(const Command& command);
  Entity Make(const Command& command);
  void ChangeWorld(const Command& command) const;
  void ChangeEntity(const Command& command) const;
  const void* Payload(const Command& command) const;

  std::mutex _lock;
  std::vector<Command> _commands;
  std::vector<Entity> _entities;
  std::vector<std::max_align_t> _values;        // of types that can be copied as bytes
  std::vector<std::shared_ptr<void>> _objects;  // of all others
  size_t _next = 0;                             // the first command that was not played yet
  unsigned _recording = 0;                      // counts them
  bool _isMaking = false;                       // an entity, for CreateEntity or CopyTo
};

template <class T>
const EntityRecord& EntityRecord::Set(const T& value) const requires isPlain<T> {
  _recorder->AddValue(*this, Detail::CommandKind::Set, typeOf<T>(), &value);
  return *this;
}
template <class T>
const EntityRecord& EntityRecord::Set() const {
  const Held<T> value{};
  _recorder->AddValue(*this, Detail::CommandKind::Set, typeOf<T>(), &value);
  return *this;
}
template <class T>
const EntityRecord& EntityRecord::Set(Held<T> holder) const requires(!isPlain<T>) {
  _recorder->AddValue(*this, Detail::CommandKind::Set, typeOf<T>(), &holder);
  return *this;
}
template <class T>
const EntityRecord& EntityRecord::SetDisabled(const T& value) const {
  _recorder->AddValue(*this, Detail::CommandKind::SetDisabled, typeOf<T>(), &value);
  return *this;
}
template <class T>
const EntityRecord& EntityRecord::SetSameAs(const EntityRecord& reference) const {
  _recorder->Add(*this, Detail::CommandKind::SetSameAs, &typeOf<T>(), &reference);
  return *this;
}
template <class T>
const EntityRecord& EntityRecord::SetSameAsWorld() const {
  _recorder->Add(*this, Detail::CommandKind::SetSameAsWorld, &typeOf<T>());
  return *this;
}
template <class T>
const EntityRecord& EntityRecord::Remove() const {
  _recorder->Add(*this, Detail::CommandKind::Remove, &typeOf<T>());
  return *this;
}
template <class T>
const EntityRecord& EntityRecord::Enable() const {
  _recorder->Add(*this, Detail::CommandKind::EnableT, &typeOf<T>());
  return *this;
}
template <class T>
const EntityRecord& EntityRecord::Disable() const {
  _recorder->Add(*this, Detail::CommandKind::DisableT, &typeOf<T>());
  return *this;
}
template <class T>
const EntityRecord& EntityRecord::NotifyChanged() const {
  _recorder->Add(*this, Detail::CommandKind::NotifyChanged, &typeOf<T>());
  return *this;
}

template <class T>
const WorldRecord& WorldRecord::Set(const T& value) const requires isPlain<T> {
  _recorder->AddValue(_recorder->AddEntity({0, _worldId, 0}), Detail::CommandKind::WorldSet, typeOf<T>(), &value);
  return *this;
}
template <class T>
const WorldRecord& WorldRecord::Remove() const {
  _recorder->Add(_recorder->AddEntity({0, _worldId, 0}), Detail::CommandKind::WorldRemove, &typeOf<T>());
  return *this;
}

}  // namespace Norvec
