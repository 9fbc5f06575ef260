// What each mechanic adds to a skill. Which named parameters a row must give stands in database/ParameterKeys.cpp.

#include "assets/Factories.h"
#include "data/Markers.h"
#include "data/Passives.h"
#include "data/Shop.h"
#include "data/Visuals.h"
#include "engine/Log.h"

namespace DataAccess {
namespace {

struct Maker {
  Database::Skill& row;
  Entity eSkill, eOwner;

  float Need(std::string_view key) const { return row.GetFloat(key); }
  float Or(std::string_view key, float otherwise) const { return row.GetFloat(key, otherwise); }

  template <class... T>
  void Flag() const {
    (eSkill.Set<T>(), ...);
  }
  template <class... T>
  void Add(const T&... components) const {
    (eSkill.Set(components), ...);
  }

  // A skill that fires by itself, at targets within the radius.
  void Attacks(float radius, float damage) const {
    Flag<ActiveSkill>();
    Add(Radius{radius}, Attack{damage});
  }
  // By `value`, or by so many percent. Without `otherwise` the row must say which.
  void AddBonus(std::optional<bool> otherwise = false, std::string_view value = "value") const {
    const float amount = Need(value);
    Add(Bonus{amount, row.GetBool("percentage", otherwise)});
  }
  void AddStat() const { Add(row.GetEnum("stat", std::optional(Stat::None))); }
  void AddDamageType(DamageType otherwise = DamageType::Physical) const {
    Add(row.GetEnum("damageType", std::optional(otherwise)));
  }
  void AddRowId() const { Add(RowId::FromText(row.GetString("rowID"))); }
  void AddChance() const {
    if (const float chance = Or("chance", 0); chance != 0) Add(Chance{chance}, PseudoRandom());
  }
};

void fixedAngle(const Maker& make) {
  make.Attacks(UNLIMITED, make.Need("damage"));
  make.Flag<Untargeted, Linear>();
  make.Add(FixedAngle{make.Need("angle")});
  const int number = make.row.GetInt("number", 1);
  if (number <= 1) return;
  const Entity eDuplicator = make.eSkill.GetWorld()->CreateEntity();
  eDuplicator.Set(Owner{make.eOwner});
  eDuplicator.Set(Bonus{static_cast<float>(number - 1), false});
  eDuplicator.Set(DuplicateProjectilesBonus{360, true});
  eDuplicator.Set(ChildSkill{make.eSkill});
  eDuplicator.Set<WorksOnParent>();
  eDuplicator.Set(SkillType::None);
}

void savings(const Maker& make) {
  if (!make.eOwner.Has<PlayerComponent>()) Engine::Log::error("Savings skill can only belong to player");
  make.Add(Savings{make.row.GetInt("value")});
}

void summon(const Maker& make) {
  make.Flag<ActiveSkill>();
  make.Add(Radius{make.Need("radius")});
  const auto& unit = Database::Unit::Require(make.row.GetString("unit"));
  const int targets = make.row.GetInt("targetType", -1);
  make.Add(targets < 0 ? make.eOwner.Get<TargetType>() : TargetType{static_cast<uint32_t>(targets)});
  make.Add(Summoner{unit.GetId(), make.row.GetInt("capacity", 0), make.row.GetBool("isAttacker", true)});
}

void meteorite(const Maker& make) {
  make.Flag<ActiveSkill, Untargeted>();
  make.Add(TopDown{make.Need("startHeight")});
  make.Add(Radius{make.Need("attackRadius")});
  make.Add(Attack{make.Need("damage")});
  const float burnDamage = make.Need("burnDamage");
  make.Add(Meteorite{make.Need("radius"), burnDamage, make.Need("burnDuration"), make.Need("burnTick")});
}

void dataHandler(const Maker& make) {
  make.Flag<Hidden, DataHandler>();
  const auto type = make.row.GetEnum<HandlerType>("handlerType");
  make.Add(type);
  if (type == HandlerType::ModifyStat) {
    make.Add(make.row.GetEnum<Stat>("stat"));
    make.AddBonus();
    make.eSkill.SetDisabled(Lifetime{make.Need("duration")});
  } else if (type == HandlerType::Damage) {
    make.Add(Attack{make.Need("damageAmount")});
    make.AddDamageType();
  } else {
    Engine::Log::warning("There is no case for skill data handler {} in the switch", Core::ToString(type));
  }
}

void shockWave(const Maker& make) {
  make.Attacks(UNLIMITED, 0);
  make.Flag<Untargeted, Linear>();
  make.Add(ShockWave{{make.row.GetString("effectLink"), make.Or("spawnDiapason", 0.4f), make.Or("width", 20),
                      make.Or("spawnStep", 10), make.Or("effectTime", 0.5f)},
                     make.Or("effectRadius", 20)});
  if (const float damage = make.Or("damage", 0); damage > 0) {
    make.Add(Markable<Attack, ShockWave>{{damage}});
    make.AddDamageType();
    make.Add(Markable<float, ShockWave>{make.Or("damagePeriod", 0.5f)});
  }
  const float speed = make.Or("pushSpeed", 20);
  make.Add(Markable<Knockback, ShockWave>{{speed, make.Or("pushAcceleration", -180), make.Or("pushMaxSpeed", speed)}});
}

void charge(const Maker& make) {
  make.Flag<ActiveSkill>();
  make.Add(Attack{0.f});
  make.Add(Charge{make.Need("duration"), make.Need("speed"), make.Need("damage"), make.Or("animMult", 1)});
  make.AddDamageType();
  make.Add(Radius{make.Need("radius")});
}

std::string lower(std::string text) {
  std::ranges::transform(text, text.begin(), [](unsigned char c) { return std::tolower(c); });
  return text;
}

void instant(const Maker& make) {
  make.Flag<ActiveSkill>();
  make.Add(Attack{make.Need("damage")});
  make.AddDamageType();
  make.Add(Instant{make.Or("maxDistance", 0), make.Or("minDistance", 0), make.row.GetBool("randomTarget", false)});
  make.Add(Radius{make.Or("attackRadius", UNLIMITED)});
  const std::string aim = lower(make.row.GetString("type", ""));
  if (aim == "velocity") make.Flag<Linear, Marker<Velocity>>();
  if (aim == "random") make.Flag<Linear>();
  if (aim == "angle") {
    make.Flag<Linear>();
    make.Add(FixedAngle{make.Need("angle")});
  }
  if (aim == "aim") make.Flag<Aimed>();
}

void effectTrigger(const Maker& make) {
  const auto& effect = Database::Effect::Require(make.row.GetString("effect"));
  const TriggerType trigger = effect.triggerType();
  make.Add(EffectLauncher{effect.address().value_or(""), effect.simple(), effect.loop(), effect.ground(),
                          effect.ground() ? effect.groundHeight().Get() : 0,
                          trigger == TriggerType::Start ? TriggerType::End : trigger});
  make.Flag<ActiveSkill, Untargeted>();
  if (const float damage = make.Or("damage", 0); damage >= 0) make.Add(Attack{damage});
  if (const glm::vec2 offset = make.row.GetFloat2("offset", glm::vec2()); offset != glm::vec2())
    make.Add(Offset{offset});
}

void neighboursBooster(const Maker& make) {
  make.Flag<InventoryNeighboursBooster>();
  make.AddBonus(true);
  const std::string stat = lower(make.row.GetString("stat"));
  if (stat == "attack") make.Flag<Marker<Attack>>();
  if (stat == "cooldown") make.Flag<Marker<Cooldown>>();
}

// Families of mechanics that differ in their flags.
template <class... Flags>
void attack(const Maker& make) {
  make.Attacks(UNLIMITED, make.Need("damage"));
  make.Flag<Flags...>();
}
template <class... Flags>
void flag(const Maker& make) {
  make.Flag<Flags...>();
}
template <class... Flags>
void bonus(const Maker& make) {
  make.Flag<Flags...>();
  make.AddBonus();
}
template <class... Flags>
void statBonus(const Maker& make) {
  make.Flag<Flags...>();
  make.AddStat();
  make.AddBonus();
}

using Fill = void (*)(const Maker& make);

const std::map<Mechanic, Fill> MECHANICS = {
    {Mechanic::Homing, [](const Maker& make) { make.Attacks(1000, make.Need("damage")); }},
    {Mechanic::Boomerang, attack<Untargeted, Linear, Boomerang>},
    {Mechanic::Linear, attack<Untargeted, Linear>},
    {Mechanic::FixedAngle, fixedAngle},
    {Mechanic::Splash,
     [](const Maker& make) {
       make.Add(Splash{make.Need("radius"), make.Need("mult")});
     }},
    {Mechanic::Knockback,
     [](const Maker& make) {
       make.Add(Knockback{make.Need("speed"), make.Need("acceleration"), std::numeric_limits<float>::max()});
     }},
    {Mechanic::DamageBonus,
     [](const Maker& make) {
       make.AddBonus(std::nullopt);
       make.Flag<DamageBonus>();
     }},
    {Mechanic::StatBonus,
     [](const Maker& make) {
       make.AddBonus(std::nullopt);
       make.Add(make.row.GetEnum<Stat>("stat"));
       make.Flag<Untriggered>();
     }},
    {Mechanic::MeleeAoe, attack<>},
    {Mechanic::MaxHitBonus, bonus<MaxCollisionsBonus>},
    {Mechanic::Duplicator,
     [](const Maker& make) {
       make.AddBonus();
       make.Add(DuplicateProjectilesBonus{make.Or("maxAngle", 360), make.row.GetBool("equidistant", true)});
     }},
    {Mechanic::Savings, savings},
    {Mechanic::ChainDeath,
     [](const Maker& make) {
       make.Add(ChainDeath{make.row.GetBool("onlyUntargeted", true), make.Or("damageMultiplier", 0.5f)});
     }},
    {Mechanic::CompleteFreeze, [](const Maker& make) { make.Add(CompleteFreeze{make.Or("durationMult", 1)}); }},
    {Mechanic::FireBurns,
     [](const Maker& make) {
       make.Add(FireBurns{make.Need("burnTime"), make.Need("burnDamage"), make.Need("burnTick")});
     }},
    {Mechanic::Summon, summon},
    {Mechanic::Meteorite, meteorite},
    {Mechanic::Deflektor,
     [](const Maker& make) {
       make.Add(Deflektor{make.Or("angle", 0), make.Or("step", 0), make.row.GetBool("randomize", true)});
     }},
    {Mechanic::StatBonusTriggered,
     [](const Maker& make) {
       make.AddStat();
       make.AddBonus(false, "perSkill");
     }},
    {Mechanic::PerHitBonus,
     [](const Maker& make) {
       make.AddBonus(false, "perHit");
       make.Flag<PerCollisionBonus>();
     }},
    {Mechanic::PerSkillLevelBonus,
     [](const Maker& make) {
       make.AddStat();
       make.Add(PerSkillLevel{make.Or("multiplier", 1), make.row.GetInt("fromLevel", 2)});
       make.AddBonus();
     }},
    {Mechanic::Burst,
     [](const Maker& make) {
       make.AddBonus();
       make.Add(BurstProjectileBonus{make.Or("delay", 0.1f), make.row.GetBool("soundOnEveryShot", false)});
     }},
    {Mechanic::PerSessionBonus, statBonus<PerSessionBonus>},
    {Mechanic::ShopSlotsBonus, bonus<SlotsBonus>},
    {Mechanic::LowHpBoost,
     [](const Maker& make) {
       make.Add(make.row.GetEnum<Stat>("stat"));
       make.Add(LowHpBoost{make.Need("threshold"), false});
       make.AddBonus();
     }},
    {Mechanic::PickupsBoostBonus,
     [](const Maker& make) {
       make.Add(make.row.GetEnum("pickup", std::optional(PickupType::Undefined)));
       make.Flag<PickupsBoost>();
       make.AddBonus();
     }},
    {Mechanic::Discounts,
     [](const Maker& make) {
       make.Add(Discount{make.row.GetEnum("type", std::optional(DiscountType::None))});
       make.AddBonus();
     }},
    {Mechanic::StartBonus, statBonus<StartBonus>},
    {Mechanic::ParticlesAura, flag<ParticlesAura>},
    {Mechanic::DataHandler, dataHandler},
    {Mechanic::KnockAroundDamage,
     [](const Maker& make) {
       make.Flag<KnockAroundDamage>();
       make.Add(Attack{make.Need("damageAmount")});
       make.AddDamageType();
       make.Add(Markable<float, Lifetime>{make.Or("damagePeriod", 0.5f)});
     }},
    {Mechanic::OnDropCollected,
     [](const Maker& make) {
       make.Flag<OnDropCollected>();
       make.AddRowId();
       make.Add(make.row.GetEnum("pickup", std::optional(PickupType::Undefined)));
     }},
    {Mechanic::PerLevelBonus, statBonus<PerLevel>},
    {Mechanic::CooldownReduceBonus,
     [](const Maker& make) {
       make.AddBonus(std::nullopt);
       make.Flag<CooldownReduceBonus>();
     }},
    {Mechanic::HealOnEnemyDeath, bonus<HealOnEnemyDeath>},
    {Mechanic::ReflectDamage,
     [](const Maker& make) {
       make.Flag<ReflectDamage>();
       make.AddDamageType();
       make.AddBonus();
     }},
    {Mechanic::Evasion,
     [](const Maker& make) {
       make.Flag<Evasion>();
       make.Add(Bonus{make.Need("value"), false}, PseudoRandom());
       make.AddDamageType(DamageType::Physical | DamageType::Magical);
     }},
    {Mechanic::DistanceDamage,
     [](const Maker& make) {
       make.Add(DistanceDamage{make.Need("maxDistance")});
       make.AddBonus(true);
     }},
    {Mechanic::Slow,
     [](const Maker& make) {
       make.Add(FreezeData{make.Need("freezeTime"), make.Need("freezeMult")});
     }},
    {Mechanic::Fragility, [](const Maker& make) { make.Add(Markable<float, Fragility>{make.Need("percent")}); }},
    {Mechanic::OutcomeDamage,
     [](const Maker& make) {
       bonus<OutcomeDamage>(make);
       make.AddChance();
     }},
    {Mechanic::AddSkillToSummons,
     [](const Maker& make) {
       make.Flag<AddSkillToSummons>();
       make.AddRowId();
     }},
    {Mechanic::DamageOnDropCollection,
     [](const Maker& make) {
       make.Flag<DamageOnDropCollection>();
       make.AddBonus();
       make.Add(Markable<float, Lifetime>{make.Need("duration")});
     }},
    {Mechanic::ShockWave, shockWave},
    {Mechanic::Charge, charge},
    {Mechanic::Instant, instant},
    {Mechanic::BurningGround,
     [](const Maker& make) {
       make.Add(BurningGroundData{make.Need("damage"), make.Need("duration"), make.Need("tick"),
                                  make.row.GetString("effect")});
       make.Add(Radius{make.Need("radius")});
     }},
    {Mechanic::Stun, [](const Maker& make) { make.Add(StunData{make.Need("duration")}); }},
    {Mechanic::EffectTrigger, effectTrigger},
    {Mechanic::OnSkillActivation,
     [](const Maker& make) {
       make.Add(SkillActivationTrigger{make.row.GetInt("targetAmount", 1), 0});
       make.AddRowId();
       make.AddChance();
     }},
    {Mechanic::QualityBonus,
     [](const Maker& make) {
       make.AddBonus();
       make.Add(QualityBonus{make.row.GetInt("quality")});
     }},
    {Mechanic::KillEnemiesOnVictory, flag<KillEnemiesOnVictory>},
    {Mechanic::OnKillCounter,
     [](const Maker& make) {
       make.Add(KillCounter{make.row.GetInt("targetAmount", 1), 0});
       make.AddRowId();
     }},
    {Mechanic::InventoryNeighboursBooster, neighboursBooster},
    {Mechanic::ShieldOnDeath,
     [](const Maker& make) {
       make.Add(ShieldOnDeath{make.Need("time")});
       make.eSkill.Remove<Cooling>();
     }},
    {Mechanic::Ricochet, [](const Maker& make) { make.Add(Ricochet{std::abs(make.Or("angle", 360))}); }},
};

}  // namespace

void SkillFactory::FillMechanic(Database::Skill& row, Entity eSkill, Entity eOwner) {
  const Mechanic mechanic = row.mechanic();
  if (const auto found = MECHANICS.find(mechanic); found != MECHANICS.end()) {
    found->second({row, eSkill, eOwner});
  } else {
    Engine::Log::warning("There is no case for skill {} in the switch", Core::ToString(mechanic));
  }
}

}  // namespace DataAccess
