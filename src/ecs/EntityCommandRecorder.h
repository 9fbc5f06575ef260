#pragma once
// Changes noted down now and made later, in the order in which they were recorded. Entities can be created inside a
// recording and written to before they exist. Recording is safe from several threads; playback runs on the world's own.
//
//   recorder.Record(entity).Set(Burning{…}).Remove<Frozen>();
//   const Entity shot = …; recorder.Record(world).CreateEntity().Set<Projectile>(…);
//   recorder.Execute();

#include <memory>
#include <mutex>
#include <vector>

#include "ecs/World.h"

namespace Norvec {

class EntityCommandRecorder;

// An entity inside a recording. Valid until the recording has been played.
class EntityRecord {
 public:
  const EntityRecord& Enable() const;
  const EntityRecord& Disable() const;
  template <class T>
  const EntityRecord& Set(const T& value) const requires isPlain<T>;
  template <class T>
  const EntityRecord& Set(Held<T> holder = {}) const;
  template <class T>
  const EntityRecord& SetDisabled(const T& value = {}) const;
  template <class T>
  const EntityRecord& SetSameAs(const EntityRecord& reference) const;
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
  EntityRecord(EntityCommandRecorder* recorder, int index) : _recorder(recorder), _index(index) {}

  EntityCommandRecorder* _recorder;
  int _index;
};

class WorldRecord {
 public:
  EntityRecord CreateEntity() const;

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
  // the next call goes on behind it. Called again by a handler, it plays on from where it is.
  void Execute();
  void Clear();
  bool IsEmpty() const { return _commands.empty(); }

 private:
  friend class EntityRecord;
  friend class WorldRecord;

  enum class Kind : uint8_t {
    CreateEntity,
    Enable,
    Disable,
    Set,
    SetDisabled,
    SetSameAs,
    Remove,
    EnableT,
    DisableT,
    NotifyChanged,
    Clone,
    Dispose
  };
  struct Command {
    Kind kind;
    int entity;                           // index of the entity it acts on
    const ComponentType* type = nullptr;  // of the component it concerns
    size_t payload = 0;                   // where the value lies; or the index of the other entity
    ComponentCloner* cloner = nullptr;
  };
  struct Object {
    std::shared_ptr<void> value;
  };

  void Add(const Command& command);
  int AddEntity(Entity entity);
  template <class T>
  void AddValue(Kind kind, int entity, const Held<T>& value);
  void Apply(const Command& command);
  const void* Payload(const Command& command) const;

  std::mutex _lock;
  std::vector<Command> _commands;
  std::vector<Entity> _entities;
  std::vector<std::max_align_t> _values;        // of types that can be copied as bytes
  std::vector<std::shared_ptr<void>> _objects;  // of all others
  size_t _next = 0;                             // the first command that was not played yet
};

template <class T>
void EntityCommandRecorder::AddValue(Kind kind, int entity, const Held<T>& value) {
  const std::scoped_lock guard(_lock);
  size_t payload = 0;
  if constexpr (std::is_trivially_copyable_v<Held<T>>) {
    constexpr size_t cells = (sizeof(value) + sizeof(std::max_align_t) - 1) / sizeof(std::max_align_t);
    payload = _values.size();
    _values.resize(payload + cells);
    std::copy_n(reinterpret_cast<const char*>(&value), sizeof value, reinterpret_cast<char*>(&_values[payload]));
  } else {
    payload = _objects.size();
    _objects.push_back(std::make_shared<Held<T>>(value));
  }
  _commands.push_back({kind, entity, &typeOf<T>(), payload});
}

template <class T>
const EntityRecord& EntityRecord::Set(const T& value) const requires isPlain<T> {
  _recorder->AddValue<T>(EntityCommandRecorder::Kind::Set, _index, value);
  return *this;
}
template <class T>
const EntityRecord& EntityRecord::Set(Held<T> holder) const {
  _recorder->AddValue<T>(EntityCommandRecorder::Kind::Set, _index, holder);
  return *this;
}
template <class T>
const EntityRecord& EntityRecord::SetDisabled(const T& value) const {
  _recorder->AddValue<T>(EntityCommandRecorder::Kind::SetDisabled, _index, value);
  return *this;
}
template <class T>
const EntityRecord& EntityRecord::SetSameAs(const EntityRecord& reference) const {
  _recorder->Add({EntityCommandRecorder::Kind::SetSameAs, _index, &typeOf<T>(), static_cast<size_t>(reference._index)});
  return *this;
}
template <class T>
const EntityRecord& EntityRecord::Remove() const {
  _recorder->Add({EntityCommandRecorder::Kind::Remove, _index, &typeOf<T>()});
  return *this;
}
template <class T>
const EntityRecord& EntityRecord::Enable() const {
  _recorder->Add({EntityCommandRecorder::Kind::EnableT, _index, &typeOf<T>()});
  return *this;
}
template <class T>
const EntityRecord& EntityRecord::Disable() const {
  _recorder->Add({EntityCommandRecorder::Kind::DisableT, _index, &typeOf<T>()});
  return *this;
}
template <class T>
const EntityRecord& EntityRecord::NotifyChanged() const {
  _recorder->Add({EntityCommandRecorder::Kind::NotifyChanged, _index, &typeOf<T>()});
  return *this;
}

}  // namespace Norvec
