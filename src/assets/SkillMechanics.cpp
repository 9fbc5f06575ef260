// What each mechanic adds to a skill. Which named parameters it reads stands in database/Mechanics.cpp.

#include "assets/Factories.h"
#include "assets/Passives.h"
#include "data/Markers.h"
#include "data/Shop.h"
#include "data/Visuals.h"
#include "database/Mechanics.h"
#include "engine/Log.h"

namespace DataAccess {
namespace {

constexpr float PUSH_BRAKING = -240;  // pixels per second², of those whom a charge pushes aside

struct Maker : Database::Parameters {
  Maker(Database::Skill& row, Entity eSkill, Entity eOwner)
      : Parameters(row, Database::parametersOf(row.mechanic())), eSkill(eSkill), eOwner(eOwner) {}

  Entity eSkill, eOwner;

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
  // By so much, or by so many percent.
  void AddBonus(std::string_view value = "value") const { Add(Bonus{Number(value), Is("percentage")}); }
  void AddCount() const { Add(Bonus{Number("value"), false}); }
  void AddStat() const { Add(Member<Stat>("stat")); }
  void AddDamageType() const { Add(Member<DamageType>("damageType")); }
  void AddRowId() const { Add(RowId::FromText(Word("rowID"))); }
  void AddChance() const {
    if (const float chance = Number("chance"); chance != 0) Add(Chance{chance}, PseudoRandom());
  }
};

void fixedAngle(const Maker& make) {
  make.Attacks(UNLIMITED, make.Number("damage"));
  make.Flag<Untargeted, Linear>();
  make.Add(FixedAngle{make.Number("angle")});
  const int number = make.Whole("number");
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
  make.Add(Savings{make.Whole("value")});
}

void summon(const Maker& make) {
  make.Flag<ActiveSkill>();
  make.Add(Radius{make.Number("radius")});
  const auto& unit = Database::Unit::Require(make.Word("unit"));
  const int targets = make.Whole("targetType");
  make.Add(targets < 0 ? make.eOwner.Get<TargetType>() : TargetType{static_cast<uint32_t>(targets)});
  make.Add(Summoner{unit.GetId(), make.Whole("capacity"), make.Is("isAttacker")});
}

void meteorite(const Maker& make) {
  make.Flag<ActiveSkill, Untargeted>();
  make.Add(TopDown{make.Number("startHeight")});
  make.Add(Radius{make.Number("attackRadius")});
  make.Add(Attack{make.Number("damage")});
  const float burnDamage = make.Number("burnDamage");
  make.Add(Meteorite{make.Number("radius"), burnDamage, make.Number("burnDuration"), make.Number("burnTick")});
}

void dataHandler(const Maker& make) {
  make.Flag<Hidden, DataHandler>();
  const auto type = make.Member<HandlerType>("handlerType");
  make.Add(type);
  if (type == HandlerType::ModifyStat) {
    make.AddStat();
    make.AddBonus();
    make.eSkill.SetDisabled(Lifetime{make.Number("duration")});
  } else if (type == HandlerType::Damage) {
    make.Add(Attack{make.Number("damageAmount")});
    make.AddDamageType();
  } else {
    Engine::Log::warning("There is no case for skill data handler {} in the switch", Core::ToString(type));
  }
}

void shockWave(const Maker& make) {
  make.Attacks(UNLIMITED, 0);
  make.Flag<Untargeted, Linear>();
  make.Add(ShockWave{{make.Word("effectLink"), make.Number("spawnDiapason"), make.Number("width"),
                      make.Number("spawnStep"), make.Number("effectTime")},
                     make.Number("effectRadius")});
  if (const float damage = make.Number("damage"); damage > 0) {
    make.Add(Markable<Attack, ShockWave>{{damage}});
    make.AddDamageType();
    make.Add(Markable<float, ShockWave>{make.Number("damagePeriod")});
  }
  const float speed = make.Number("pushSpeed"), cap = make.Number("pushMaxSpeed");
  make.Add(Markable<Knockback, ShockWave>{{speed, make.Number("pushAcceleration"), cap > 0 ? cap : speed}});
}

void charge(const Maker& make) {
  make.Flag<ActiveSkill>();
  make.Add(Attack{0.f});
  make.Add(Charge{make.Number("duration"), make.Number("speed"), make.Number("damage"), make.Number("animMult")});
  make.AddDamageType();
  make.Add(Radius{make.Number("radius")});
  make.Add(Markable<Knockback, Charge>{{make.Number("pushSpeed"), PUSH_BRAKING, std::numeric_limits<float>::max()}});
}

std::string lower(std::string text) {
  std::ranges::transform(text, text.begin(), [](unsigned char c) { return std::tolower(c); });
  return text;
}

void instant(const Maker& make) {
  make.Flag<ActiveSkill>();
  make.Add(Attack{make.Number("damage")});
  make.AddDamageType();
  make.Add(Instant{make.Number("maxDistance"), make.Number("minDistance"), make.Is("randomTarget")});
  make.Add(Radius{make.Number("attackRadius")});
  const std::string aim = lower(make.Word("type"));
  if (aim == "velocity") make.Flag<Linear, Marker<Velocity>>();
  if (aim == "random") make.Flag<Linear>();
  if (aim == "angle") {
    make.Flag<Linear>();
    make.Add(FixedAngle{make.Number("angle")});
  }
  if (aim == "aim") make.Flag<Aimed>();
}

void effectTrigger(const Maker& make) {
  const auto& effect = Database::Effect::Require(make.Word("effect"));
  const TriggerType trigger = effect.triggerType();
  make.Add(EffectLauncher{effect.address().value_or(""), effect.simple(), effect.loop(), effect.ground(),
                          effect.ground() ? effect.groundHeight().Get() : 0,
                          trigger == TriggerType::Start ? TriggerType::End : trigger});
  make.Flag<ActiveSkill, Untargeted>();
  if (const float damage = make.Number("damage"); damage >= 0) make.Add(Attack{damage});
  if (const glm::vec2 offset = make.Vector("offset"); offset != glm::vec2()) make.Add(Offset{offset});
}

void neighboursBooster(const Maker& make) {
  make.Flag<InventoryNeighboursBooster>();
  make.AddBonus();
  const std::string stat = lower(make.Word("stat"));
  if (stat == "attack") make.Flag<Marker<Attack>>();
  if (stat == "cooldown") make.Flag<Marker<Cooldown>>();
}

// Families of mechanics that differ in their flags.
template <class... Flags>
void attack(const Maker& make) {
  make.Attacks(UNLIMITED, make.Number("damage"));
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
    {Mechanic::Homing, [](const Maker& make) { make.Attacks(1000, make.Number("damage")); }},
    {Mechanic::Boomerang, attack<Untargeted, Linear, Boomerang>},
    {Mechanic::Linear, attack<Untargeted, Linear>},
    {Mechanic::FixedAngle, fixedAngle},
    {Mechanic::Splash,
     [](const Maker& make) {
       make.Add(Splash{make.Number("radius"), make.Number("mult")});
     }},
    {Mechanic::Knockback,
     [](const Maker& make) {
       make.Add(Knockback{make.Number("speed"), make.Number("acceleration"), std::numeric_limits<float>::max()});
     }},
    {Mechanic::DamageBonus, bonus<DamageBonus>},
    {Mechanic::StatBonus, statBonus<Untriggered>},
    {Mechanic::MeleeAoe, attack<>},
    {Mechanic::MaxHitBonus,
     [](const Maker& make) {
       make.Flag<MaxCollisionsBonus>();
       make.AddCount();
     }},
    {Mechanic::Duplicator,
     [](const Maker& make) {
       make.AddCount();
       make.Add(DuplicateProjectilesBonus{make.Number("maxAngle"), make.Is("equidistant")});
     }},
    {Mechanic::Savings, savings},
    {Mechanic::ChainDeath,
     [](const Maker& make) {
       make.Add(ChainDeath{make.Is("onlyUntargeted"), make.Number("damageMultiplier")});
     }},
    {Mechanic::CompleteFreeze, [](const Maker& make) { make.Add(CompleteFreeze{make.Number("durationMult")}); }},
    {Mechanic::FireBurns,
     [](const Maker& make) {
       make.Add(FireBurns{make.Number("burnTime"), make.Number("burnDamage"), make.Number("burnTick")});
     }},
    {Mechanic::Summon, summon},
    {Mechanic::Meteorite, meteorite},
    {Mechanic::Deflektor,
     [](const Maker& make) {
       make.Add(Deflektor{make.Number("angle"), make.Number("step"), make.Is("randomize")});
     }},
    {Mechanic::StatBonusTriggered,
     [](const Maker& make) {
       make.AddStat();
       make.AddBonus("perSkill");
     }},
    {Mechanic::PerHitBonus,
     [](const Maker& make) {
       make.AddBonus("perHit");
       make.Flag<PerCollisionBonus>();
     }},
    {Mechanic::PerSkillLevelBonus,
     [](const Maker& make) {
       make.AddStat();
       make.Add(PerSkillLevel{make.Number("multiplier"), make.Whole("fromLevel")});
       make.AddBonus();
     }},
    {Mechanic::Burst,
     [](const Maker& make) {
       make.AddCount();
       make.Add(BurstProjectileBonus{make.Number("delay"), make.Is("soundOnEveryShot")});
     }},
    {Mechanic::PerSessionBonus, statBonus<PerSessionBonus>},
    {Mechanic::ShopSlotsBonus, bonus<SlotsBonus>},
    {Mechanic::LowHpBoost,
     [](const Maker& make) {
       make.AddStat();
       make.Add(LowHpBoost{make.Number("threshold"), false});
       make.AddBonus();
     }},
    {Mechanic::PickupsBoostBonus,
     [](const Maker& make) {
       make.Add(make.Member<PickupType>("pickup"));
       make.Flag<PickupsBoost>();
       make.AddBonus();
     }},
    {Mechanic::Discounts,
     [](const Maker& make) {
       make.Add(Discount{make.Member<DiscountType>("type")});
       make.AddBonus();
     }},
    {Mechanic::StartBonus, statBonus<StartBonus>},
    {Mechanic::ParticlesAura, flag<ParticlesAura>},
    {Mechanic::DataHandler, dataHandler},
    {Mechanic::KnockAroundDamage,
     [](const Maker& make) {
       make.Flag<KnockAroundDamage>();
       make.Add(Attack{make.Number("damageAmount")});
       make.AddDamageType();
       make.Add(Markable<float, Lifetime>{make.Number("damagePeriod")});
     }},
    {Mechanic::OnDropCollected,
     [](const Maker& make) {
       make.Flag<OnDropCollected>();
       make.AddRowId();
       make.Add(make.Member<PickupType>("pickup"));
     }},
    {Mechanic::PerLevelBonus, statBonus<PerLevel>},
    {Mechanic::CooldownReduceBonus, bonus<CooldownReduceBonus>},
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
       make.Add(Bonus{make.Number("value"), false}, PseudoRandom());
       make.AddDamageType();
     }},
    {Mechanic::DistanceDamage,
     [](const Maker& make) {
       make.Add(DistanceDamage{make.Number("maxDistance")});
       make.Add(Bonus{make.Number("value"), true});
     }},
    {Mechanic::Slow,
     [](const Maker& make) {
       make.Add(FreezeData{make.Number("freezeTime"), make.Number("freezeMult")});
     }},
    {Mechanic::Fragility, [](const Maker& make) { make.Add(Markable<float, Fragility>{make.Number("percent")}); }},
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
       make.Add(Markable<float, Lifetime>{make.Number("duration")});
     }},
    {Mechanic::ShockWave, shockWave},
    {Mechanic::Charge, charge},
    {Mechanic::Instant, instant},
    {Mechanic::BurningGround,
     [](const Maker& make) {
       make.Add(
           BurningGroundData{make.Number("damage"), make.Number("duration"), make.Number("tick"), make.Word("effect")});
       make.Add(Radius{make.Number("radius")});
     }},
    {Mechanic::Stun, [](const Maker& make) { make.Add(StunData{make.Number("duration")}); }},
    {Mechanic::EffectTrigger, effectTrigger},
    {Mechanic::OnSkillActivation,
     [](const Maker& make) {
       make.Add(SkillActivationTrigger{make.Whole("targetAmount"), 0});
       make.AddRowId();
       make.AddChance();
     }},
    {Mechanic::QualityBonus,
     [](const Maker& make) {
       make.AddBonus();
       make.Add(QualityBonus{make.Whole("quality")});
     }},
    {Mechanic::KillEnemiesOnVictory, flag<KillEnemiesOnVictory>},
    {Mechanic::OnKillCounter,
     [](const Maker& make) {
       make.Add(KillCounter{make.Whole("targetAmount"), 0});
       make.AddRowId();
     }},
    {Mechanic::InventoryNeighboursBooster, neighboursBooster},
    {Mechanic::ShieldOnDeath,
     [](const Maker& make) {
       make.Add(ShieldOnDeath{make.Number("time")});
       make.eSkill.Remove<Cooling>();
     }},
    {Mechanic::Ricochet, [](const Maker& make) { make.Add(Ricochet{std::abs(make.Number("angle"))}); }},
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
