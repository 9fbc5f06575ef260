#pragma once
// Bookkeeping that systems attach to entities without a component type of their own for every case.

#include "data/CoreComponents.h"

namespace Data {

// clang-format off
namespace Components {
namespace Interactions {

// The component types of an entity that an observer has marked: `Marker<UnpackMessageSystem>`. With two types: a flag.
template <class... T>
struct Marker { ECS(1, 4096) };

template <class TObserver>
struct Marker<TObserver> {
  ECS(256, 4096)
  SAVED(Alone)
  Norvec::ComponentEnum components;

  template <class T> void Mark() { components.Add(Norvec::typeOf<T>().index); }
  template <class T> void UnMark() { components.Remove(Norvec::typeOf<T>().index); }
  template <class T> bool IsMarked() const { return components.Has(Norvec::typeOf<T>().index); }
  bool IsUnset() const { return components.IsEmpty(); }
};

}  // namespace Interactions
using namespace Interactions;

namespace Ecs {

// A value with a tag, so that several systems can each keep their own on one entity.
template <class TValue, class TTag>
struct Markable { ECS(128, 4096) SAVED(Alone) TValue value{}; };
template <class T, class TTag>
struct ProtectedMarkable { ECS(64, 4096) SAVED(Number) UnmanagedParameter<T> value; };

}  // namespace Ecs
}  // namespace Components
// clang-format on

namespace Shared {

// The states that independent handlers keep on one entity, each under its key. The component is there while it holds
// any.
template <class TKey, class TState>
struct Shared {
  SAVED(Alone)
  struct Entry {
    SAVED(Entry)
    TKey key{};
    TState state{};
  };
  std::vector<Entry> states;  // in the order of their arrival

  TState* Find(const TKey& key) {
    for (Entry& entry : states)
      if (Engine::equal(entry.key, key)) return &entry.state;
    return nullptr;
  }

  // Null when the entity keeps no state for the key.
  static TState* TryGet(Entity entity, const TKey& key) {
    Shared* all = entity.TryGet<Shared>();
    return all ? all->Find(key) : nullptr;
  }
  static bool Has(Entity entity, const TKey& key) { return TryGet(entity, key) != nullptr; }
  static void Set(Entity entity, const TKey& key, const TState& state) {
    if (!entity.Has<Shared>()) entity.Set(Shared{});
    Shared& all = entity.Get<Shared>();
    if (TState* old = all.Find(key)) {
      *old = state;
    } else {
      all.states.push_back({key, state});
    }
  }
  static void Remove(Entity entity, const TKey& key) {
    Shared* all = entity.TryGet<Shared>();
    if (!all) return;
    std::erase_if(all->states, [&](const Entry& entry) { return Engine::equal(entry.key, key); });
    if (all->states.empty()) entity.Remove<Shared>();
  }
  static bool HasEntries(Entity entity) { return entity.Has<Shared>(); }
};

}  // namespace Shared

}  // namespace Data
