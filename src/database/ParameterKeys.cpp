/*
 * Holds the tables of named parameters that go with each mechanic, locator, unlock mechanic and
 * drop, and looks them up. A key tells whether the parameter is required, how its text is to be
 * read and, for some words, which table or enumeration the word comes from. The tables are built
 * on the first call of their function and live until the program ends, so callers get references
 * to shared lists. What has no entry gets the shared empty list NONE instead of an error.
 */
#include "database/ParameterKeys.h"

#include "data/Spawning.h"

namespace Database {
namespace {

using enum ParameterKey::Kind;

// The values are given by position, so their order has to follow the members of ParameterKey. A
// table makes sense only with Word, as in need("unit", Word, "Unit").
constexpr ParameterKey need(std::string_view name, ParameterKey::Kind kind = Float, std::string_view table = {}) {
  return {name, true, kind, table};
}
// Takes no table, so an optional Word made here, such as "type" of Instant, says nothing about
// which words are allowed.
constexpr ParameterKey may(std::string_view name, ParameterKey::Kind kind = Float) { return {name, false, kind}; }

// The allowed words come from the enumeration itself, so a new member needs no change here. The
// key holds only a span of the names, which therefore have to outlive it.
template <class E>
ParameterKey needMember(std::string_view name) {
  return {name, true, Word, {}, Engine::valueType<E>().names};
}
template <class E>
ParameterKey mayMember(std::string_view name) {
  return {name, false, Word, {}, Engine::valueType<E>().names};
}

// Lets a failed lookup return a reference that stays valid, where a temporary list would dangle.
const ParameterKeys NONE;

}  // namespace

// A mechanic that has no entry and one with an empty entry, such as ParticlesAura, look the same
// to the caller. So a mechanic that is added without its parameters raises no error here.
const ParameterKeys& parametersOf(Mechanic mechanic) {
  // Keys that several mechanics share. They are copied into the map below, so they have to be
  // declared before it. A mechanic that needs another kind or strictness spells out its own key
  // under the same name: the "value" of Savings is an Int, and that of DataHandler is optional.
  static const ParameterKey damage = need("damage"), value = need("value"), duration = need("duration");
  // The shared percentage is optional; DamageBonus, StatBonus and CooldownReduceBonus require it
  // and so don't use this key.
  static const ParameterKey radius = need("radius"), percentage = may("percentage", Bool);
  // Both may be left out. StatBonus and LowHpBoost require their stat and make their own key,
  // while InventoryNeighboursBooster takes "stat" as a plain Word with no list of members.
  static const ParameterKey damageType = mayMember<DamageType>("damageType"), anyStat = mayMember<Stat>("stat");
  // The kind SkillId sets this apart from an Int or a Word; wherever it is used below, the row
  // must give it.
  static const ParameterKey rowID = need("rowID", SkillId);
  // Each mechanic may stand here once: a std::map built from a list keeps the first of two equal
  // keys and silently drops the second. The order of the entries doesn't matter.
  static const std::map<Mechanic, ParameterKeys> keys = {
      {Mechanic::Homing, {damage}},
      {Mechanic::Boomerang, {damage}},
      {Mechanic::Linear, {damage}},
      {Mechanic::FixedAngle, {damage, need("angle"), may("number", Int)}},
      {Mechanic::Splash, {radius, need("mult")}},
      {Mechanic::Knockback, {need("speed"), need("acceleration")}},
      {Mechanic::DamageBonus, {value, need("percentage", Bool)}},
      {Mechanic::StatBonus, {value, need("percentage", Bool), needMember<Stat>("stat")}},
      {Mechanic::MeleeAoe, {damage}},
      {Mechanic::MaxHitBonus, {value, percentage}},
      {Mechanic::Duplicator, {value, percentage, may("maxAngle"), may("equidistant", Bool)}},
      {Mechanic::Savings, {need("value", Int)}},
      {Mechanic::ChainDeath, {may("onlyUntargeted", Bool), may("damageMultiplier")}},
      {Mechanic::CompleteFreeze, {may("durationMult")}},
      {Mechanic::FireBurns, {need("burnTime"), need("burnDamage"), need("burnTick")}},
      {Mechanic::Summon,
       {radius, need("unit", Word, "Unit"), may("targetType", Int), may("capacity", Int), may("isAttacker", Bool)}},
      {Mechanic::Meteorite,
       {need("startHeight"), need("attackRadius"), damage, need("burnDamage"), radius, need("burnDuration"),
        need("burnTick")}},
      {Mechanic::Deflektor, {may("angle"), may("step"), may("randomize", Bool)}},
      {Mechanic::StatBonusTriggered, {anyStat, need("perSkill"), percentage}},
      {Mechanic::PerHitBonus, {need("perHit"), percentage}},
      {Mechanic::PerSkillLevelBonus, {anyStat, may("multiplier"), may("fromLevel", Int), value, percentage}},
      {Mechanic::Burst, {value, percentage, may("delay"), may("soundOnEveryShot", Bool)}},
      {Mechanic::PerSessionBonus, {anyStat, value, percentage}},
      {Mechanic::ShopSlotsBonus, {value, percentage}},
      {Mechanic::LowHpBoost, {needMember<Stat>("stat"), need("threshold"), value, percentage}},
      {Mechanic::PickupsBoostBonus, {mayMember<PickupType>("pickup"), value, percentage}},
      {Mechanic::Discounts, {mayMember<DiscountType>("type"), value, percentage}},
      {Mechanic::StartBonus, {anyStat, value, percentage}},
      {Mechanic::ParticlesAura, {}},
      {Mechanic::DataHandler,
       {needMember<HandlerType>("handlerType"), anyStat, may("value"), percentage, may("duration"), may("damageAmount"),
        damageType}},
      {Mechanic::KnockAroundDamage, {need("damageAmount"), damageType, may("damagePeriod")}},
      {Mechanic::OnDropCollected, {rowID, mayMember<PickupType>("pickup")}},
      {Mechanic::PerLevelBonus, {anyStat, value, percentage}},
      {Mechanic::CooldownReduceBonus, {value, need("percentage", Bool)}},
      {Mechanic::HealOnEnemyDeath, {value, percentage}},
      {Mechanic::ReflectDamage, {damageType, value, percentage}},
      {Mechanic::Evasion, {value, damageType}},
      {Mechanic::DistanceDamage, {need("maxDistance"), value, percentage}},
      {Mechanic::Slow, {need("freezeTime"), need("freezeMult")}},
      {Mechanic::Fragility, {need("percent")}},
      {Mechanic::OutcomeDamage, {value, percentage, may("chance")}},
      {Mechanic::AddSkillToSummons, {rowID}},
      {Mechanic::DamageOnDropCollection, {value, percentage, duration}},
      {Mechanic::ShockWave,
       {need("effectLink", Word, "Effect"), may("width"), may("spawnDiapason"), may("spawnStep"), may("effectTime"),
        may("effectRadius"), may("damage"), damageType, may("damagePeriod"), may("pushSpeed"), may("pushMaxSpeed"),
        may("pushAcceleration")}},
      {Mechanic::Charge, {duration, need("speed"), damage, may("animMult"), damageType, radius}},
      {Mechanic::Instant,
       {damage, damageType, may("maxDistance"), may("minDistance"), may("randomTarget", Bool), may("attackRadius"),
        may("type", Word), may("angle")}},
      {Mechanic::BurningGround, {damage, duration, need("tick"), need("effect", Word, "Effect"), radius}},
      {Mechanic::Stun, {duration}},
      {Mechanic::EffectTrigger, {need("effect", Word, "Effect"), may("damage"), may("offset", Float2)}},
      {Mechanic::OnSkillActivation, {may("targetAmount", Int), rowID, may("chance")}},
      {Mechanic::QualityBonus, {value, percentage, need("quality", Int)}},
      {Mechanic::KillEnemiesOnVictory, {}},
      {Mechanic::OnKillCounter, {may("targetAmount", Int), rowID}},
      {Mechanic::InventoryNeighboursBooster, {value, percentage, need("stat", Word)}},
      {Mechanic::ShieldOnDeath, {need("time")}},
      {Mechanic::Ricochet, {may("angle")}},
  };
  const auto found = keys.find(mechanic);
  return found == keys.end() ? NONE : found->second;
}

// Works as the lookup for mechanics does: a locator without an entry gets NONE. Of the Wall's
// parameters only the distance is required, whereas RandomRadius needs both of its radii.
const ParameterKeys& parametersOf(LocatorType locator) {
  static const std::map<LocatorType, ParameterKeys> keys = {
      {LocatorType::RandomRadius, {need("minRadius"), need("maxRadius")}},
      {LocatorType::Wall, {need("distance"), may("isVertical", Bool), may("maxRows", Int), may("useTangent", Bool)}},
      {LocatorType::Circle, {need("radius")}},
      {LocatorType::SpawnPoints, {need("position", Float2), may("useAsOffset", Bool)}},
      {LocatorType::MapSpawnPoints, {needMember<Data::Components::MapSpawnPointAlgorithm>("kind")}},
  };
  const auto found = keys.find(locator);
  return found == keys.end() ? NONE : found->second;
}

// Only one unlock mechanic has parameters, so a single list does instead of a map. It requires all
// three: a tag that is a SkillType, a minimum level and a count.
const ParameterKeys& parametersOf(UnlockMechanic mechanic) {
  static const ParameterKeys tagSkillsCount = {needMember<SkillType>("tag"), need("minLevel", Int), need("count", Int)};
  return mechanic == UnlockMechanic::TagSkillsCount ? tagSkillsCount : NONE;
}

// Drops are found by name, and the match is exact: "coins" or a misspelt name gets NONE, just like
// a drop that has no parameters. A renamed drop therefore has to be renamed here too, or its
// parameters are no longer known.
const ParameterKeys& parametersOfDrop(std::string_view name) {
  // The keys are views of string literals, which last as long as the program. A name built at run
  // time must not be put here as a view, since it could die before the map.
  static const std::map<std::string_view, ParameterKeys> keys = {
      {"Health", {need("value")}},
      {"Speed", {need("value"), need("time")}},
      {"Shield", {need("time")}},
      {"Explosive",
       {need("damage"), need("radius"), may("knockbackSpeed"), may("knockbackAcceleration"),
        may("invulnerabilityTime")}},
      {"Coins", {need("value")}},
      {"Treasure", {need("money", Int)}},
      {"Goose", {need("delay"), need("fiveItemChance"), need("threeItemChance")}},
  };
  // The name is compared as a view, so no string is made for the lookup, and it only has to live
  // until the call returns.
  const auto found = keys.find(name);
  return found == keys.end() ? NONE : found->second;
}

}  // namespace Database
