#pragma once
// Units on an open field, and the way of an attack's payloads from their container to the death of whom they hit.

#include <gtest/gtest.h>

#include "../../movement/Field.h"
#include "combat/damage/AreaSystems.h"
#include "combat/damage/DamageSystems.h"
#include "combat/damage/DeathSystem.h"
#include "combat/damage/UnpackCarriers.h"
#include "combat/damage/UnpackPayloadSystem.h"
#include "data/DamageExtensions.h"

namespace Systems {

class Fight : public testing::Test {
 protected:
  Fight() {
    world.Set(RND{});
    std::vector<std::unique_ptr<ISystem>> fight;
    const auto add = [&]<class... S>(std::type_identity<S>...) { (fight.push_back(Make<S>(world)), ...); };
    add(std::type_identity<PreparePayloadSystem>(), std::type_identity<UnpackPayloadSystem>(),
        std::type_identity<UnpackMessageSystem>(), std::type_identity<UnpackDisableComponentSystem>(),
        std::type_identity<UnpackSetComponentSystem>(), std::type_identity<ExpandCircleAreaSystem>(),
        std::type_identity<ClonePayloadsSystem>(), std::type_identity<ApplyDamageSystem>(),
        std::type_identity<ArmorSystem>(), std::type_identity<IncomeDamageModifierSystem>(),
        std::type_identity<HealthSystem>(), std::type_identity<DeathSystem>());
    field.systems.insert(field.systems.begin(), std::move_iterator(fight.begin()), std::move_iterator(fight.end()));
  }
  void Step(int steps = 1) { field.Live(steps * Engine::Clock::fixedStep); }

  // With 100 health.
  Entity AddFighter(glm::vec2 place, uint32_t side = TargetType::ENEMY) {
    const Entity unit = field.AddUnit(place, side | TargetType::GROUND, 8, 0);
    unit.Set(Health{100});
    unit.Set<IDamageBridge>(std::make_shared<DamageBridge>());
    unit.SetDisabled(DamageAccumulator{});
    unit.Set(KnockbackReceiver{true});
    return unit;
  }
  // An open container of that host; `Disposing` when it was unpacked.
  Entity AddContainer(Entity host = {}) {
    const Entity container = world.CreateEntity();
    container.Set(PayloadContainer{host});
    return container;
  }
  Entity AddPayload(Entity container) {
    const Entity payload = world.CreateEntity();
    payload.Set(Payload{container});
    return payload;
  }

  Field field;
  World& world = field.world;
};

}  // namespace Systems
