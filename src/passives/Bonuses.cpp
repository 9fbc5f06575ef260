#include "passives/Bonuses.h"

#include "core/EnumUtils.h"
#include "data/Movement.h"
#include "data/Shop.h"
#include "data/Skills.h"

namespace Systems {

// Calls `action(holder)` with the number as a template argument.
template <class Action>
static void onNumberOf(Stat stat, Entity unit, const Action& action) {
  switch (stat) {
    case Stat::Armor:
      return action.template operator()<&Armor::value>(unit);
    case Stat::Health:
      return changeMaxHealth(unit, [&] { action.template operator()<&Health::max>(unit); });
    case Stat::DropChance:
      return action.template operator()<&PlayerComponent::dropChanceMultiplier>(unit);
    case Stat::Money:
      return action.template operator()<&Components::Shopping::Shop::pointsPerLevel>(*unit.GetWorld());
    case Stat::Experience:
      return action.template operator()<&ExperienceReceiver::mult>(unit);
    case Stat::IncomeDamage:
      return action.template operator()<&IncomeDamageModifier::percent>(unit);
    case Stat::Speed:  // the player's is a number of its own
      return unit.IsEnabled<PlayerComponent>() ? action.template operator()<&PlayerComponent::speed>(unit)
                                               : action.template operator()<&RVOAgent::speed>(unit);
    default:
      throw Engine::NotImplementedError(fmt::format("No number for Stat.{}", Core::ToString(stat)));
  }
}

void modifyStat(Entity unit, Entity passive, Amount amount) {
  if (!unit.IsAlive()) return;
  onNumberOf(
      passive.Get<Stat>(), unit, [&]<auto Number>(auto&& holder) { modifyBy<Number>(holder, amount, passive); });
}

void unmodifyStat(Entity unit, Entity passive) {
  if (!unit.IsAlive()) return;
  onNumberOf(
      passive.Get<Stat>(), unit, [&]<auto Number>(auto&& holder) { unmodify<Number>(holder, passive); });
}

void modifyDamage(Entity skill, Amount amount, Entity source) {
  modifyBy<&Attack::damage>(skill, amount, source);
  modifyBy<&FireBurns::burnDamage>(skill, amount, source);
  modifyBy<&BurningGroundData::damage>(skill, amount, source);
}

void unmodifyDamage(Entity skill, Entity source) {
  unmodify<&Attack::damage>(skill, source);
  unmodify<&FireBurns::burnDamage>(skill, source);
  unmodify<&BurningGroundData::damage>(skill, source);
}

}  // namespace Systems
