#pragma once
// Keeps a system from doing the same to the same pair too often: for some time after each deed the pair is blocked.
//
//   if (_blocks.Has(wave, unit)) return;
//   …
//   _blocks.Set(wave, unit, period);

#include "data/Systems.h"
#include "ecs/EntityContainers.h"

namespace Systems {

// On an entity that lives as long as the block. T is the system.
template <class T>
struct Blocked {
  ECS(32, 4096)
  EntityLink source, target;
  bool operator==(const Blocked&) const = default;
};

template <class T>
class Blocks {
 public:
  explicit Blocks(World& world)
      : _world(world), _blocks(world.GetEntities().Without<Disposing>().SharedMultiMap<Blocked<T>>()) {}

  bool Has(Entity source, Entity target) const { return _blocks.ContainsKey({source, target}); }
  // For that many seconds from now on; a longer block stays.
  void Set(Entity source, Entity target, float seconds) const {
    const auto found = _blocks[{source, target}];
    const Entity block = found.empty() ? _world.CreateEntity() : found[0];
    if (found.empty()) {
      block.Set(Lifetime{seconds});
      block.Set(Expiring{});
      block.Set(Blocked<T>{source, target});
    } else {
      Num& end = block.Get<Lifetime>().value;
      end.Set(std::max(end.Get(), block.Get<Expiring>().time + seconds));
    }
  }

 private:
  World& _world;
  const EntityMultiMap<Blocked<T>>& _blocks;
};

}  // namespace Systems
