#pragma once
// What projectiles and rays have in common when they reach somebody. Their payloads wait in containers: each hit
// releases a copy, the last one the containers themselves, and the shot goes. So does one that has nothing to deliver.

#include "data/Cloners.h"
#include "data/Projectiles.h"
#include "data/Systems.h"

namespace Systems {

class AShotSystem : public AEntitySetSystem {
 public:
  explicit AShotSystem(World& world);

 protected:
  // Here changes are made before messages are published: whoever hears of a release finds the shot as it is by then.
  void PostUpdate(float) override { Recorder().Execute(); }

  bool IsLoaded(Entity shot);
  // To be taken before the first hit of a step: the copies that hits release are in the same map until the step ends.
  auto ContainersOf(Entity shot) const { return copyOf(_containers[{shot}]); }
  void Release(Entity shot, std::span<const Entity> containers, bool isLast, Entity target, glm::vec2 place);

  // Whether the unit is one of those meant and was not hit before; now it is.
  static bool Meets(Entity shot, Entity unit);
  // Delivers to a unit that was met. Returns whether that was the last one.
  bool Hit(Entity shot, std::span<const Entity> containers, Entity unit, glm::vec2 place);

 private:
  EntityMultiMap<PayloadContainer>& _containers;
  EntityMultiMap<Payload>& _payloads;
  PayloadCloner _cloner;
};

}  // namespace Systems
