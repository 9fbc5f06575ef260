#include "passives/DamageSystems.h"

#include "passives/Bonuses.h"

namespace Systems {

void KnockbackSystem::Change(Entity damage, Entity passive) {
  Record(_world).CreateEntity().Set(passive.Get<Knockback>()).Set(damage.Get<Payload>());
}

void OutcomeDamageSystem::Change(Entity damage, Entity passive) {
  const auto* chance = passive.TryGet<Chance>();
  auto* luck = passive.TryGet<PseudoRandom>();
  if (chance && luck && !luck->Get(chance->value)) return;
  modifyBy<&Damage::amount>(damage, Amount::Of(passive), passive);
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
}

}  // namespace Systems
