#include "passives/DamageSystems.h"

#include "assets/EntityFacade.h"
#include "combat/damage/DamageSystems.h"
#include "combat/skills/EffectSystems.h"
#include "data/EntityExtensions.h"
#include "passives/Bonuses.h"

namespace Systems {

// Fires, auras and waves hurt who stays in them, and a push would throw them out.
static bool hurtsWhoStays(Entity cause) {
  return cause.Has<Burning>() || cause.Has<BurningGround>() || cause.Has<ParticlesAura>() || cause.Has<ShockWave>();
}

void KnockbackSystem::Change(Entity damage, Entity passive) {
  if (hurtsWhoStays(damage.Get<CreatedBy>().value)) return;
  auto push = Record(_world).CreateEntity().Set(passive.Get<Knockback>()).Set(damage.Get<Payload>());
  if (const auto* target = damage.TryGet<Target>()) push.Set(*target);  // the containers of charges have none
}

void OutcomeDamageSystem::Change(Entity damage, Entity passive) {
  const auto* chance = passive.TryGet<Chance>();
  auto* luck = passive.TryGet<PseudoRandom>();
  if (chance && luck && !luck->Get(chance->value)) return;
  const float before = damage.Get<Damage>().amount;
  modifyBy<&Damage::amount>(damage, Amount::Of(passive), passive);
  if (chance && before > 0) damage.Set(Lucky{GetOrDefault<Lucky>(damage).times * damage.Get<Damage>().amount / before});
}

void SplashSystem::Change(Entity damage, Entity passive) {
  const Splash& splash = passive.Get<Splash>();
  const Payload container = damage.Get<Payload>();
  const auto payloads = _payloads[container];
  _spread.damage = damage;
  _spread.mult.Set(splash.mult.Get());
  _spread.clonesCount = static_cast<int32_t>(payloads.size());
  _spread.clonees.assign(payloads.begin(), payloads.end());
  Record(_world).CreateEntity().Set(CircleArea{splash.radius.Get()}).Set(_spread).Set(container);
  if (const auto* look = passive.TryGet<HasEffect>()) {
    const Entity effect = DataAccess::EntityFacade::GetEffect(_world, look->id);
    effect.Set(Radius{splash.radius.Get()});
    effect.Set<OneOfMany>();
    effect.Set(damage.Get<Source>());
    effect.Set(container);
  }
}

}  // namespace Systems
