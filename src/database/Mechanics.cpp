#include "database/Mechanics.h"

#include "data/Spawning.h"

namespace Database {
namespace {

using enum ParameterKey::Kind;
using enum Use;

constexpr float UNLIMITED = std::numeric_limits<float>::infinity();

constexpr ParameterKey need(std::string_view name, ParameterKey::Kind kind = Float, std::string_view table = {}) {
  return {.name = name, .kind = kind, .table = table};
}
constexpr ParameterKey may(std::string_view name, float otherwise) { return {.name = name, .otherwise = otherwise}; }
constexpr ParameterKey mayWhole(std::string_view name, int32_t otherwise) {
  return {.name = name, .kind = Int, .otherwise = static_cast<float>(otherwise)};
}
constexpr ParameterKey mayFlag(std::string_view name, bool otherwise = false) {
  return {.name = name, .kind = Bool, .otherwise = otherwise ? 1.f : 0.f};
}
template <class E>
ParameterKey needMember(std::string_view name) {
  return {.name = name, .kind = Word, .members = Engine::valueType<E>().names};
}
template <class E>
ParameterKey mayMember(std::string_view name, E otherwise) {
  ParameterKey key = needMember<E>(name);
  key.otherwise = static_cast<float>(otherwise);
  return key;
}
// Read only where another parameter has this value.
ParameterKey with(std::string_view owner, std::string_view value, ParameterKey key) {
  key.owner = owner;
  key.ownerValue = value;
  return key;
}

const ParameterKeys NONE;

}  // namespace

const std::map<Mechanic, MechanicInfo>& mechanics() {
  static const ParameterKey damage = need("damage"), value = need("value"), duration = need("duration");
  static const ParameterKey radius = need("radius"), percentage = mayFlag("percentage");
  static const ParameterKey needPercentage = need("percentage", Bool), rowID = need("rowID", SkillId);
  static const ParameterKey anyStat = mayMember("stat", Stat::None), stat = needMember<Stat>("stat");
  static constexpr Engine::EnumMember<int32_t> SPEEDS[] = {{"Speed", int32_t(Stat::Speed)},
                                                           {"AttackSpeed", int32_t(Stat::AttackSpeed)}};
  static const ParameterKey damageType = mayMember("damageType", DamageType::Physical), chance = may("chance", 0);
  static const ParameterKey pickup = mayMember("pickup", PickupType::Undefined);
  static const std::map<Mechanic, MechanicInfo> all = {
      {Mechanic::Homing, {Fires, "Attacks the nearest enemy.", {damage}}},
      {Mechanic::Boomerang, {Fires, "Throws along the line of sight what comes back.", {damage}}},
      {Mechanic::Linear, {Fires, "Shoots along the line of sight.", {damage}}},
      {Mechanic::FixedAngle,
       {Fires,
        "Shoots at an angle from the line of sight, with more than one shot all round.",
        {damage, need("angle"), mayWhole("number", 1)}}},
      {Mechanic::MeleeAoe, {Fires, "Hits whoever stands beside.", {damage}}},
      {Mechanic::Summon,
       {Fires,
        "Calls units that fight for the one who called them.",
        {radius, need("unit", Word, "Unit"), mayWhole("targetType", -1), mayWhole("capacity", 0),
         mayFlag("isAttacker", true)}}},
      {Mechanic::Meteorite,
       {Fires,
        "Drops something on a random place, which goes on burning.",
        {need("startHeight"), need("attackRadius"), damage, need("burnDamage"), radius, need("burnDuration"),
         need("burnTick")}}},
      {Mechanic::ShockWave,
       {Fires,
        "Sends a wave that pushes whoever it meets.",
        {need("effectLink", Word, "Effect"), may("width", 20), may("spawnDiapason", 0.4f), may("spawnStep", 10),
         may("effectTime", 0.5f), may("effectRadius", 20), may("damage", 0), damageType, may("damagePeriod", 0.5f),
         may("pushSpeed", 20), may("pushMaxSpeed", 0), may("pushAcceleration", -180)}}},
      {Mechanic::Charge,
       {Fires,
        "Hurls its owner at the nearest enemy, through all that stand between, and pushes them aside.",
        {duration, need("speed"), damage, may("animMult", 1), damageType, radius, may("pushSpeed", 90)}}},
      {Mechanic::Instant,
       {Fires,
        "Hits at once, without anything that flies: the nearest enemy, or as the word in `type` says, `velocity`, "
        "`aim`, `random` or `angle`. The harm is `Physical` whatever `damageType` says.",
        {damage,
         damageType,
         may("maxDistance", 0),
         may("minDistance", 0),
         mayFlag("randomTarget"),
         may("attackRadius", UNLIMITED),
         {.name = "type", .kind = Word, .otherwise = 0.f},
         with("type", "angle", need("angle"))}}},
      {Mechanic::EffectTrigger,
       {Fires,
        "Plays an effect that hurts at its event or end.",
        {need("effect", Word, "Effect"), may("damage", 0), {.name = "offset", .kind = Float2, .otherwise = 0.f}}}},

      {Mechanic::Splash, {ChangesShots, "Also hurts those around who was hit.", {radius, need("mult")}}},
      {Mechanic::Knockback, {ChangesShots, "Pushes back who was hit.", {need("speed"), need("acceleration")}}},
      {Mechanic::MaxHitBonus, {ChangesShots, "Shots pass through more enemies.", {value, percentage}}},
      {Mechanic::Duplicator,
       {ChangesShots, "More shots at once.", {value, percentage, may("maxAngle", 360), mayFlag("equidistant", true)}}},
      {Mechanic::Burst,
       {ChangesShots,
        "More shots one after another.",
        {value, percentage, may("delay", 0.1f), mayFlag("soundOnEveryShot")}}},
      {Mechanic::Deflektor,
       {ChangesShots, "Shots go astray.", {may("angle", 0), may("step", 0), mayFlag("randomize", true)}}},
      {Mechanic::PerHitBonus, {ChangesShots, "Shots hurt more with each hit.", {need("perHit"), percentage}}},
      {Mechanic::Ricochet, {ChangesShots, "Shots fly on in another direction after a hit.", {may("angle", 360)}}},
      {Mechanic::OutcomeDamage, {ChangesShots, "Hits hurt more, by chance if you like.", {value, percentage, chance}}},
      {Mechanic::FireBurns,
       {ChangesShots, "Sets on fire who was hit.", {need("burnTime"), need("burnDamage"), need("burnTick")}}},
      {Mechanic::Slow, {ChangesShots, "Slows who was hit.", {need("freezeTime"), need("freezeMult")}}},
      {Mechanic::Stun, {ChangesShots, "Stuns who was hit.", {duration}}},
      {Mechanic::BurningGround,
       {ChangesShots,
        "Sets on fire the ground under who was hit.",
        {damage, duration, need("tick"), need("effect", Word, "Effect"), radius}}},

      {Mechanic::DamageBonus, {ChangesSkills, "Skills hurt more.", {value, needPercentage}}},
      {Mechanic::CooldownReduceBonus, {ChangesSkills, "Skills are ready sooner.", {value, needPercentage}}},
      {Mechanic::StatBonusTriggered,
       {ChangesSkills, "Its owner gets stronger with each such skill.", {anyStat, need("perSkill"), percentage}}},

      {Mechanic::StatBonus, {Always, "Its owner is stronger.", {value, needPercentage, stat}}},
      {Mechanic::PerSkillLevelBonus,
       {Always,
        "Its owner gets stronger with the levels of his skills.",
        {anyStat, may("multiplier", 1), mayWhole("fromLevel", 2), value, percentage}}},
      {Mechanic::PerLevelBonus, {Always, "Its owner gets stronger at each level.", {anyStat, value, percentage}}},
      {Mechanic::PerSessionBonus, {Always, "A run ends with more coins or experience.", {anyStat, value, percentage}}},
      {Mechanic::StartBonus, {Always, "A run begins with more of something.", {anyStat, value, percentage}}},
      {Mechanic::LowHpBoost,
       {Always, "Its owner is stronger with little health.", {stat, need("threshold"), value, percentage}}},
      {Mechanic::QualityBonus, {Always, "Skills of one quality hurt more.", {value, percentage, need("quality", Int)}}},
      {Mechanic::InventoryNeighboursBooster,
       {Always,
        "Makes the skills beside it stronger; `stat` is `attack` or `cooldown`.",
        {value, mayFlag("percentage", true), need("stat", Word)}}},
      {Mechanic::ChainDeath,
       {Always,
        "The dying fire the owner's shots once more.",
        {mayFlag("onlyUntargeted", true), may("damageMultiplier", 0.5f)}}},
      {Mechanic::CompleteFreeze, {Always, "Who is slowed down stands still.", {may("durationMult", 1)}}},
      {Mechanic::DistanceDamage,
       {Always,
        "Hits hurt more the nearer its owner is, up to `maxDistance`.",
        {need("maxDistance"), value, mayFlag("percentage", true)}}},
      {Mechanic::Fragility, {Always, "Who was hit once takes more harm from then on.", {need("percent")}}},
      {Mechanic::Evasion,
       {Always,
        "Some hits miss its owner.",
        {value, mayMember("damageType", DamageType::Physical | DamageType::Magical)}}},
      {Mechanic::ReflectDamage, {Always, "Who hurts its owner is hurt, too.", {damageType, value, percentage}}},
      {Mechanic::ShieldOnDeath, {Always, "A shield in place of death.", {need("time")}}},
      {Mechanic::HealOnEnemyDeath, {Always, "Each dead enemy heals its owner.", {value, percentage}}},
      {Mechanic::KillEnemiesOnVictory, {Always, "All enemies die with the last boss.", {}}},
      {Mechanic::ParticlesAura, {Always, "Its subskills reach whoever comes near.", {}}},
      {Mechanic::KnockAroundDamage,
       {Always, "Shoving enemies aside hurts them.", {need("damageAmount"), damageType, may("damagePeriod", 0.5f)}}},
      {Mechanic::DataHandler,
       {Always,
        "What an aura does to those whom it reaches: harm, or for a while another `Speed` or `AttackSpeed`; a "
        "`percentage` tells what is left of it.",
        {needMember<HandlerType>("handlerType"),
         with("handlerType", "ModifyStat", {.name = "stat", .kind = Word, .members = SPEEDS}),
         with("handlerType", "ModifyStat", value), with("handlerType", "ModifyStat", percentage),
         with("handlerType", "ModifyStat", duration), with("handlerType", "Damage", need("damageAmount")),
         with("handlerType", "Damage", damageType)}}},
      {Mechanic::AddSkillToSummons, {Always, "Gives a skill to all that are summoned.", {rowID}}},
      {Mechanic::OnDropCollected, {Always, "Fires a skill at a pickup.", {rowID, pickup}}},
      {Mechanic::OnSkillActivation,
       {ChangesSkills, "Fires a skill after so many shots of others.", {mayWhole("targetAmount", 1), rowID, chance}}},
      {Mechanic::OnKillCounter, {Always, "Fires a skill after so many kills.", {mayWhole("targetAmount", 1), rowID}}},
      {Mechanic::DamageOnDropCollection,
       {Always, "For a while after a pickup all skills hurt more.", {value, percentage, duration}}},
      {Mechanic::PickupsBoostBonus, {Always, "Pickups do more.", {pickup, value, percentage}}},
      {Mechanic::Savings, {Always, "Sells for so much from the next visit to the shop on.", {need("value", Int)}}},
      {Mechanic::ShopSlotsBonus, {Always, "More cards in the shop.", {value, percentage}}},
      {Mechanic::Discounts,
       {Always, "The shop is cheaper.", {mayMember("type", DiscountType::None), value, percentage}}},
  };
  return all;
}

const ParameterKeys& parametersOf(Mechanic mechanic) {
  const auto found = mechanics().find(mechanic);
  return found == mechanics().end() ? NONE : found->second.keys;
}

const ParameterKeys& parametersOf(LocatorType locator) {
  static const std::map<LocatorType, ParameterKeys> keys = {
      {LocatorType::RandomRadius, {need("minRadius"), need("maxRadius")}},
      {LocatorType::Wall, {need("distance"), mayFlag("isVertical"), mayWhole("maxRows", 1), mayFlag("useTangent")}},
      {LocatorType::Circle, {need("radius")}},
      {LocatorType::SpawnPoints, {need("position", Float2), mayFlag("useAsOffset")}},
      {LocatorType::MapSpawnPoints, {needMember<Data::Components::MapSpawnPointAlgorithm>("kind")}},
  };
  const auto found = keys.find(locator);
  return found == keys.end() ? NONE : found->second;
}

const ParameterKeys& parametersOf(UnlockMechanic mechanic) {
  static const ParameterKeys tagSkillsCount = {needMember<SkillType>("tag"), need("minLevel", Int), need("count", Int)};
  return mechanic == UnlockMechanic::TagSkillsCount ? tagSkillsCount : NONE;
}

const ParameterKeys& parametersOfDrop(std::string_view name) {
  static const std::map<std::string_view, ParameterKeys> keys = {
      {"Health", {need("value")}},
      {"Speed", {need("value"), need("time")}},
      {"Shield", {need("time")}},
      {"Explosive",
       {need("damage"), need("radius"), may("knockbackSpeed", 120), may("knockbackAcceleration", -400),
        may("invulnerabilityTime", 0)}},
      {"Coins", {need("value")}},
      {"Treasure", {need("money", Int)}},
      {"Goose", {need("delay"), need("fiveItemChance"), need("threeItemChance")}},
  };
  const auto found = keys.find(name);
  return found == keys.end() ? NONE : found->second;
}

// ---------------------------------------------------------------------------------------------------------------------

const ParameterKey& Parameters::Key(std::string_view name) const {
  const auto found = std::ranges::find(_keys, name, &ParameterKey::name);
  if (found == _keys.end()) throw Engine::KeyNotFoundError(fmt::format("No table names the parameter {}", name));
  return *found;
}

std::string Parameters::Word(std::string_view name) const {
  return _row.GetString(name, Key(name).otherwise ? Text("") : std::nullopt);
}

glm::vec2 Parameters::Vector(std::string_view name) const {
  return _row.GetFloat2(name, Key(name).otherwise ? std::optional(glm::vec2(0)) : std::nullopt);
}

// ---------------------------------------------------------------------------------------------------------------------

static std::string describe(const ParameterKey& key) {
  std::string text = fmt::format("`{}`", key.name);
  if (key.IsRequired()) text = fmt::format("**{}**", text);
  if (key.otherwise && *key.otherwise != 0 && !key.members.empty()) {
    std::string names;
    for (const auto& member : key.members)
      if (const int32_t all = static_cast<int32_t>(*key.otherwise);
          member.value && (all & member.value) == member.value)
        names += fmt::format("{}{}", names.empty() ? "" : "\\|", member.name);
    text += " = " + names;
  } else if (key.otherwise && *key.otherwise != 0) {
    text += key.kind == ParameterKey::Bool ? " = true" : fmt::format(" = {}", *key.otherwise);
  }
  if (!key.table.empty()) text += fmt::format(" (a row of {})", key.table);
  if (!key.owner.empty()) text += fmt::format(" (with `{}` {})", key.owner, key.ownerValue);
  return text;
}

std::string describeMechanics() {
  constexpr std::pair<Use, std::string_view> groups[] = {
      {Fires, "They fire by themselves, again and again: the row needs a `cooldown`"},
      {ChangesShots,
       "They change what other skills shoot: those named by `triggertags`, or the one that has them in its "
       "`subSkills`"},
      {ChangesSkills, "They change other skills, those named by `triggertags`"},
      {Always, "They only have to be there"}};
  std::string page =
      "# Mechanics of skills\n\nWhat the `mechanic` of a row in `Database/Skill.json` or `Upgrade.json` does, and the "
      "`parameters` that it reads. Bold ones must be given, the others are 0, false or as shown. A skill with the tag "
      "`Aoe` also needs `radius`, one with `Knockback` also `speed` and `acceleration`, unless it is `Passive`.\n\n"
      "`tools/check-content` writes this page.\n";
  std::map<std::string_view, std::string> words;
  for (const auto& [use, title] : groups) {
    page += fmt::format("\n## {}\n\n| mechanic | what it does | parameters |\n|---|---|---|\n", title);
    for (const auto& [mechanic, info] : mechanics()) {
      if (info.use != use) continue;
      std::string keys;
      for (const ParameterKey& key : info.keys) {
        keys += (keys.empty() ? "" : ", ") + describe(key);
        std::string& members = words[key.name];
        if (members.empty())
          for (const auto& member : key.members)
            members += fmt::format("{}{}", members.empty() ? "" : ", ", member.name);
      }
      page += fmt::format("| `{}` | {} | {} |\n", Core::ToString(mechanic), info.what, keys);
    }
  }
  page += "\n## Words that parameters take\n\n| parameter | words |\n|---|---|\n";
  for (const auto& [name, members] : words)
    if (!members.empty()) page += fmt::format("| `{}` | {} |\n", name, members);
  return page;
}

}  // namespace Database
