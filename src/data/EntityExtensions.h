#pragma once
// Small operations on entities that systems, factories and views repeat.

#include "data/Markers.h"
#include "data/SceneLinks.h"

namespace Systems {
struct UnpackMessageSystem;
}

namespace Data {

using Norvec::World;

// --- Names, for whoever reads a log or dump

inline void SetName(Entity entity, std::string name) {
  entity.Set(Components::Ecs::EcsEntityNameComponent{std::move(name)});
}
// The entity's text form when nobody gave it a name.
std::string GetName(Entity entity);

// --- Liveness; see also Entity::IsDisposed

// Its world lives and has had an entity of this id.
bool HasWorld(Entity entity);

// --- The scene object that shows an entity

// Null when there is none, or none any more.
Engine::SceneObject* TryGetSceneObject(Entity entity);
template <class T>
T* TryGetComponent(Entity entity) {
  Engine::SceneObject* object = TryGetSceneObject(entity);
  return object ? object->TryGetComponent<T>() : nullptr;
}

// Animates a component of the interface: it shows the entity's animation. With `ignorePivots` its rectangle stays as it
// is laid out.
template <class T>
void WrapUIAnimator(Entity entity, T& component, bool ignorePivots) {
  entity.Set(Components::SceneRef<T>{&component});
  entity.Set<Components::DontSerialize>();
  if (ignorePivots) entity.Set<Components::IgnorePivots>();
}

// --- Values

template <class T>
T GetOrDefault(Entity entity, T otherwise = {}) {
  const T* value = entity.TryGet<T>();
  return value ? *value : otherwise;
}

// --- Component types that an observer has marked on an entity

template <class TObserver, class T>
bool IsMarked(Entity entity) {
  const auto* marker = entity.TryGet<Components::Marker<TObserver>>();
  return marker && marker->template IsMarked<T>();
}
template <class TObserver>
void Mark(Entity entity) {
  if (!entity.Has<Components::Marker<TObserver>>()) entity.Set(Components::Marker<TObserver>{});
}
// Announces a changed marker, unless `silent`.
template <class TObserver, class T>
void Mark(Entity entity, bool silent = false) {
  Mark<TObserver>(entity);
  entity.Get<Components::Marker<TObserver>>().template Mark<T>();
  if (!silent) entity.NotifyChanged<Components::Marker<TObserver>>();
}
// Takes all marks away; the empty marker goes too, or stays and is announced as changed.
template <class TObserver>
void UnMark(Entity entity, bool remove) {
  auto* marker = entity.TryGet<Components::Marker<TObserver>>();
  if (!marker) return;
  marker->components.Clear();
  remove ? entity.Remove<Components::Marker<TObserver>>() : entity.NotifyChanged<Components::Marker<TObserver>>();
}
template <class TObserver, class T>
void UnMark(Entity entity, bool removeEmpty) {
  auto* marker = entity.TryGet<Components::Marker<TObserver>>();
  if (!marker) return;
  marker->template UnMark<T>();
  removeEmpty && marker->IsUnset() ? entity.Remove<Components::Marker<TObserver>>()
                                   : entity.NotifyChanged<Components::Marker<TObserver>>();
}

// --- Messages

// Puts a message on an entity. It is published as soon as the entity is no packed payload (any more); then the message
// goes, and the entity too when asked for.
template <class M>
void PackMessage(Entity entity, const M& message, bool withDisposing = false) {
  entity.Set(message);
  Mark<Systems::UnpackMessageSystem, M>(entity);
  if (withDisposing) Mark<Systems::UnpackMessageSystem, Components::Disposing>(entity);
}

// Publishes every message M of one world in another one as well, as long as both live.
template <class M>
void Relay(World& from, World& to) {
  from.Keep(from.Subscribe<M>([&to, id = to.WorldId](const M& message) {
    if (World::Find(id) == &to) to.Publish(message);
  }));
}

// --- Sounds

// Plays the clip once; the entity goes with it.
inline Entity CreateSoundClipEntity(World& world, const Components::SoundClip& clip) {
  const Entity entity = world.CreateEntity();
  entity.Set(clip);
  return entity;
}

}  // namespace Data
