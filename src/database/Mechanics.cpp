#include "database/Mechanics.h"

#include <set>

#include "data/Spawning.h"
#include "database/Stats.h"

namespace Database {
namespace {

using enum ParameterKey::Kind;
using enum Use;
using enum Holders;

constexpr float UNLIMITED = std::numeric_limits<float>::infinity();
constexpr bool HITS_PLACE = true;
constexpr Holders WITH_SHOTS = Everybody & ~Upgrades;  // whose rows name no projectile

constexpr ParameterKey need(std::string_view name, ParameterKey::Kind kind = Float, std::string_view table = {}) {
  return {.name = name, .kind = kind, .table = table};
}
constexpr ParameterKey may(std::string_view name, float otherwise, ParameterKey::Kind kind = Float) {
  return {.name = name, .kind = kind, .otherwise = otherwise};
}
constexpr ParameterKey mayWhole(std::string_view name, int32_t otherwise) {
  return {.name = name, .kind = Int, .otherwise = static_cast<float>(otherwise)};
}
constexpr ParameterKey mayFlag(std::string_view name, bool otherwise = false) {
  return {.name = name, .kind = Bool, .otherwise = otherwise ? 1.f : 0.f};
}
template <class E>
ParameterKey needMember(std::string_view name) {
  constexpr bool areFlags = requires(E e) { has(e, e); };
  return {.name = name, .kind = Word, .members = Engine::valueType<E>().names, .areFlags = areFlags};
}
template <class E>
ParameterKey mayMember(std::string_view name, E otherwise) {
  ParameterKey key = needMember<E>(name);
  key.otherwise = static_cast<float>(otherwise);
  return key;
}
// One of those members that do something here.
template <const auto& Members>
ParameterKey needOneOf(std::string_view name) {
  static constexpr auto words = [] {
    std::array<Engine::EnumMember<int32_t>, Members.size()> named{};
    for (size_t i = 0; i < Members.size(); ++i)
      named[i] = {Engine::enumName(Members[i]), static_cast<int32_t>(Members[i])};
    return named;
  }();
  return {.name = name, .kind = Word, .members = words};
}
// Skills without it can be made, but do nothing.
ParameterKey orIdle(ParameterKey key) {
  key.otherwise = 0.f;
  key.isIdle = true;
  return key;
}
// Read only where another parameter has this value, or one of these.
ParameterKey with(std::string_view owner, std::string_view value, ParameterKey key) {
  key.owner = owner;
  key.ownerValue = value;
  return key;
}

const ParameterKeys NONE;

constexpr std::array BOOSTED_PICKUPS{PickupType::Health, PickupType::HighSpeed, PickupType::Shield,
                                     PickupType::Explosive, PickupType::Coins};
constexpr std::array DISCOUNTS{DiscountType::ShopUpgrade};
// Cards are counted by each of their tags alone.
constexpr auto COUNTED_TAGS = [] {
  constexpr auto& members = Engine::enumMembers<SkillType>;
  std::array<SkillType, members.size() - 2> tags{};  // without None and Any
  size_t count = 0;
  for (const auto& member : members)
    if (member.value != SkillType::None && member.value != SkillType::Any) tags[count++] = member.value;
  return tags;
}();
// Words that no enumeration knows.
constexpr Engine::EnumMember<int32_t> AIMS[] = {{"velocity"}, {"aim"}, {"random"}, {"angle"}};
constexpr Engine::EnumMember<int32_t> NEIGHBOURS_STATS[] = {{"attack"}, {"cooldown"}};

}  // namespace

const std::map<Mechanic, MechanicInfo>& mechanics() {
  static const ParameterKey damage = need("damage"), value = need("value"), duration = need("duration");
  static const ParameterKey radius = need("radius"), percentage = mayFlag("percentage");
  static const ParameterKey needPercentage = need("percentage", Bool), rowID = need("rowID", SkillId);
  static const ParameterKey damageType = mayMember("damageType", DamageType::Physical);
  static const ParameterKey chance = may("chance", 0, Percent);
  static const ParameterKey pickup = mayMember("pickup", PickupType::Undefined);
  static const std::map<Mechanic, MechanicInfo> all = {
      {Mechanic::Homing, {Fires, "Attacks the nearest enemy.", {damage}}},
      {Mechanic::Boomerang, {Fires, "Throws along the line of sight what comes back.", {damage}, WITH_SHOTS}},
      {Mechanic::Linear, {Fires, "Shoots along the line of sight.", {damage}, WITH_SHOTS}},
      {Mechanic::FixedAngle,
       {Fires,
        "Shoots at an angle, counted from the right against the clock, wherever its owner looks; with more than one "
        "shot all round.",
        {damage, need("angle"), mayWhole("number", 1)},
        WITH_SHOTS}},
      {Mechanic::MeleeAoe, {Fires, "Hits whoever stands beside.", {damage}, Everybody, HITS_PLACE}},
      {Mechanic::Summon,
       {Fires,
        "Calls units that fight for the one who called them.",
        {radius, need("unit", Word, "Unit"), mayWhole("targetType", -1), mayWhole("capacity", 0),
         mayFlag("isAttacker", true)}}},
      {Mechanic::Meteorite,
       {Fires,
        "Drops something on a random place, which goes on burning.",
        {need("startHeight"), need("attackRadius"), damage, need("burnDamage"), radius, need("burnDuration"),
         need("burnTick")},
        WITH_SHOTS,
        HITS_PLACE}},
      {Mechanic::ShockWave,
       {Fires,
        "Sends a wave that pushes whoever it meets.",
        {need("effectLink", Word, "Effect"), may("width", 20), may("spawnDiapason", 0.4f), may("spawnStep", 10),
         may("effectTime", 0.5f), may("effectRadius", 20), may("damage", 0), damageType, may("damagePeriod", 0.5f),
         may("pushSpeed", 20), may("pushMaxSpeed", 0), may("pushAcceleration", -180)},
        WITH_SHOTS}},
      {Mechanic::Charge,
       {Fires,
        "Hurls its owner at the nearest enemy, through all that stand between, and pushes them aside.",
        {duration, need("speed"), damage, may("animMult", 1), damageType, radius, may("pushSpeed", 90)}}},
      {Mechanic::Instant,
       {Fires,
        "Hits at once, without anything that flies: the nearest enemy, with `randomTarget` any one. `type` names "
        "another place: the player's cursor (aim), or from `minDistance` to `maxDistance` away where its owner goes "
        "(velocity), where he looks (random) or at an `angle` from the right. The harm is `Physical` whatever "
        "`damageType` says.",
        {damage,
         damageType,
         mayFlag("randomTarget"),
         may("attackRadius", UNLIMITED),
         {.name = "type", .kind = Word, .otherwise = 0.f, .members = AIMS},
         with("type", "velocity, random, angle", may("maxDistance", 0)),
         with("type", "velocity, random, angle", may("minDistance", 0)),
         with("type", "angle", need("angle"))},
        Everybody,
        HITS_PLACE}},
      {Mechanic::EffectTrigger,
       {Fires,
        "Plays an effect that hurts at its event or end.",
        {need("effect", Word, "Effect"), may("damage", 0), {.name = "offset", .kind = Float2, .otherwise = 0.f}},
        WITH_SHOTS,
        HITS_PLACE}},

      {Mechanic::Splash, {ChangesShots, "Also hurts those around who was hit.", {radius, need("mult")}}},
      {Mechanic::Knockback, {ChangesShots, "Pushes back who was hit.", {need("speed"), need("acceleration")}}},
      {Mechanic::MaxHitBonus, {ChangesShots, "Shots pass through so many more enemies.", {value}}},
      {Mechanic::Duplicator,
       {ChangesShots, "So many more shots at once.", {value, may("maxAngle", 360), mayFlag("equidistant", true)}}},
      {Mechanic::Burst,
       {ChangesShots,
        "So many more shots one after another.",
        {value, may("delay", 0.1f), mayFlag("soundOnEveryShot")}}},
      {Mechanic::Deflektor,
       {ChangesShots, "Shots go astray.", {may("angle", 0), may("step", 0), mayFlag("randomize", true)}}},
      {Mechanic::PerHitBonus, {ChangesShots, "Shots hurt more with each hit.", {need("perHit"), percentage}}},
      {Mechanic::Ricochet,
       {ChangesShots, "Shots fly on in another direction after a hit.", {may("angle", 360)}, SubSkills}},
      {Mechanic::OutcomeDamage, {ChangesShots, "Hits hurt more, by chance if you like.", {value, percentage, chance}}},
      {Mechanic::FireBurns,
       {ChangesShots, "Sets on fire who was hit.", {need("burnTime"), need("burnDamage"), need("burnTick")}}},
      {Mechanic::Slow, {ChangesShots, "Slows who was hit.", {need("freezeTime"), need("freezeMult", Share)}}},
      {Mechanic::Stun, {ChangesShots, "Stuns who was hit.", {duration}}},
      {Mechanic::BurningGround,
       {ChangesShots,
        "Sets on fire the ground under who was hit.",
        {damage, duration, need("tick"), need("effect", Word, "Effect"), radius}}},

      {Mechanic::DamageBonus, {ChangesSkills, "Skills hurt more.", {value, needPercentage}}},
      {Mechanic::CooldownReduceBonus, {ChangesSkills, "Skills are ready sooner.", {value, needPercentage}}},
      {Mechanic::StatBonusTriggered,
       {ChangesSkills,
        "Its owner gets stronger with each such skill.",
        {orIdle(needOneOf<STATS_BY_SKILLS>("stat")), need("perSkill"), percentage}}},

      {Mechanic::StatBonus,
       {Always,
        "Its owner is stronger; with the `triggertags` Summon it is for all whom he has summoned, in his place.",
        {value, needPercentage, needOneOf<STATS_OF_BONUS>("stat")}}},
      {Mechanic::PerSkillLevelBonus,
       {Always,
        "Its owner gets stronger with the levels of his skills.",
        {orIdle(needOneOf<STATS_BY_SKILL_LEVELS>("stat")), may("multiplier", 1), mayWhole("fromLevel", 2), value,
         percentage},
        Player}},
      {Mechanic::PerLevelBonus,
       {Always,
        "Its owner gets stronger at each level; `Health` only heals him.",
        {orIdle(needOneOf<STATS_BY_LEVELS>("stat")), value, percentage},
        Player}},
      {Mechanic::PerSessionBonus,
       {Always,
        "A run ends with more coins or experience.",
        {orIdle(needOneOf<STATS_AT_END>("stat")), value, percentage},
        Player}},
      {Mechanic::StartBonus,
       {Always,
        "A run begins with more points for the shop, or with experience.",
        {orIdle(needOneOf<STATS_AT_START>("stat")), value, percentage},
        Upgrades | Creatures}},
      {Mechanic::LowHpBoost,
       {Always,
        "Its owner is stronger with little health.",
        {needOneOf<STATS_IN_NEED>("stat"), need("threshold", Share), value, percentage}}},
      {Mechanic::QualityBonus, {Always, "Skills of one quality hurt more.", {value, percentage, need("quality", Int)}}},
      {Mechanic::InventoryNeighboursBooster,
       {Always,
        "Makes the skills beside it stronger or quicker.",
        {value, mayFlag("percentage", true), {.name = "stat", .kind = Word, .members = NEIGHBOURS_STATS}},
        Cards | Creatures}},
      {Mechanic::ChainDeath,
       {Always,
        "The dying fire the owner's shots once more, with `triggertags` only those of such skills; with "
        "`onlyUntargeted` only those that fly just anywhere, not ahead or at an enemy.",
        {mayFlag("onlyUntargeted", true), may("damageMultiplier", 0.5f)},
        Player}},
      {Mechanic::CompleteFreeze, {Always, "Who is slowed down stands still.", {may("durationMult", 1)}}},
      {Mechanic::DistanceDamage,
       {Always,
        "Hits hurt up to `value` percent more the nearer its owner is, within `maxDistance`.",
        {need("maxDistance"), value}}},
      {Mechanic::Fragility, {Always, "Who was hit once takes more harm from then on.", {need("percent")}}},
      {Mechanic::Evasion,
       {Always,
        "So many of a hundred hits miss its owner.",
        {need("value", Percent), mayMember("damageType", DamageType::Physical | DamageType::Magical)}}},
      {Mechanic::ReflectDamage, {Always, "Who hurts its owner is hurt, too.", {damageType, value, percentage}}},
      {Mechanic::ShieldOnDeath, {Always, "A shield in place of death, once in each `cooldown`.", {need("time")}}},
      {Mechanic::HealOnEnemyDeath, {Always, "Each dead enemy heals its owner.", {value, percentage}}},
      {Mechanic::KillEnemiesOnVictory, {Always, "All enemies die with the last boss.", {}, Player}},
      {Mechanic::ParticlesAura,
       {Always,
        "Its `subSkills` reach whoever comes near: at least one `DataHandler`, and what changes hits if that does "
        "harm.",
        {},
        Cards | Creatures}},
      {Mechanic::KnockAroundDamage,
       {Always,
        "Those whom its owner shoves aside are hurt: in a `Charge`, or always where a unit has `knockParams`.",
        {need("damageAmount"), damageType, may("damagePeriod", 0.5f)}}},
      {Mechanic::DataHandler,
       {Always,
        "What an aura does to those whom it reaches: harm, or for a while another `stat`. With `percentage`, `value` "
        "is what is left of it, and of `AttackSpeed` what is left of the pause between two attacks: 70 makes somebody "
        "walk slower, but strike sooner.",
        {needMember<HandlerType>("handlerType"), with("handlerType", "ModifyStat", needOneOf<STATS_OF_AURAS>("stat")),
         with("handlerType", "ModifyStat", value), with("handlerType", "ModifyStat", percentage),
         with("handlerType", "ModifyStat", duration), with("handlerType", "Damage", need("damageAmount")),
         with("handlerType", "Damage", damageType)},
        SubSkills}},
      {Mechanic::AddSkillToSummons, {Always, "Gives a skill to all that are summoned.", {rowID}}},
      {Mechanic::OnDropCollected, {Always, "Fires a skill at a pickup.", {rowID, pickup}, Player}},
      {Mechanic::OnSkillActivation,
       {ChangesSkills, "Fires a skill after so many shots of others.", {mayWhole("targetAmount", 1), rowID, chance}}},
      {Mechanic::OnKillCounter, {Always, "Fires a skill after so many kills.", {mayWhole("targetAmount", 1), rowID}}},
      {Mechanic::DamageOnDropCollection,
       {Always, "For a while after a pickup all skills hurt more.", {value, percentage, duration}, Player}},
      {Mechanic::PickupsBoostBonus,
       {Always,
        "Pickups of one kind do more.",
        {orIdle(needOneOf<BOOSTED_PICKUPS>("pickup")), value, percentage},
        Player}},
      {Mechanic::Savings,
       {Always, "Sells for so much from the next visit to the shop on.", {need("value", Int)}, Cards | Creatures}},
      {Mechanic::ShopSlotsBonus, {Always, "More places for cards in the player's row.", {value, percentage}, Player}},
      {Mechanic::Discounts,
       {Always,
        "Better levels of the shop are cheaper.",
        {orIdle(needOneOf<DISCOUNTS>("type")), value, percentage},
        Player}},
  };
  return all;
}

const ParameterKeys& parametersOf(Mechanic mechanic) {
  const auto found = mechanics().find(mechanic);
  return found == mechanics().end() ? NONE : found->second.keys;
}

ParameterKeys parametersOf(Mechanic mechanic, SkillType tags) {
  ParameterKeys keys = parametersOf(mechanic);
  if (has(tags, SkillType::Passive)) return keys;
  const auto add = [&](std::string_view name, std::optional<float> otherwise = std::nullopt) {
    const auto known = std::ranges::find(keys, name, &ParameterKey::name);
    if (known == keys.end()) {
      keys.push_back({.name = name, .otherwise = otherwise});
    } else if (!otherwise) {
      known->otherwise = std::nullopt;
    }
  };
  if (has(tags, SkillType::Aoe)) {
    add("radius");
    add("mult", 1);
  }
  if (has(tags, SkillType::Knockback)) {
    add("speed");
    add("acceleration");
  }
  return keys;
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
  static const ParameterKeys tagSkillsCount = {needOneOf<COUNTED_TAGS>("tag"), need("minLevel", Int),
                                               need("count", Int)};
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

namespace {

// What parameters count. Those that are missing here are words, rows, true or false.
constexpr std::pair<std::string_view, std::string_view> UNITS[] = {
    {"acceleration", "pixels per second²; below 0 it brakes"},
    {"angle", "degrees"},
    {"animMult", "times as fast as the clip was drawn"},
    {"attackRadius", "pixels"},
    {"burnDamage", "health, at each `burnTick`"},
    {"burnDuration", "seconds"},
    {"burnTick", "seconds"},
    {"burnTime", "seconds"},
    {"capacity", "units that live at once; 0 for any number"},
    {"chance", "percent: 30 is three times in ten; 0 for always"},
    {"damage", "health"},
    {"damageAmount", "health"},
    {"damageMultiplier", "times the damage: 0.5 is half"},
    {"damagePeriod", "seconds before the same one can be hurt again"},
    {"delay", "seconds"},
    {"duration", "seconds"},
    {"durationMult", "times as long: 0.5 is half"},
    {"effectRadius", "pixels"},
    {"effectTime", "seconds"},
    {"freezeMult", "a share, of the speed that is left: 0.6 is 60 %"},
    {"freezeTime", "seconds"},
    {"fromLevel", "level of a skill, from 1 to 3"},
    {"maxAngle", "degrees, evenly to both sides of the aim; 360 for all around"},
    {"maxDistance", "pixels"},
    {"minDistance", "pixels"},
    {"mult", "times the damage: 0.5 is half"},
    {"multiplier", "times `value`"},
    {"number", "shots"},
    {"offset", "pixels, as [right, up]"},
    {"perHit", "like `value`"},
    {"perSkill", "like `value`"},
    {"percent", "percent"},
    {"pushAcceleration", "pixels per second²; below 0 it brakes"},
    {"pushMaxSpeed", "pixels per second; 0 for `pushSpeed`"},
    {"pushSpeed", "pixels per second"},
    {"quality", "from 1 to 5; 0 for the skills that creatures are born with"},
    {"radius", "pixels"},
    {"spawnDiapason", "times `width`"},
    {"spawnStep", "pixels"},
    {"speed", "pixels per second"},
    {"startHeight", "pixels"},
    {"step", "degrees"},
    {"targetAmount", "shots or kills"},
    {"targetType", "1 for the player's side, 2 for the other, -1 for the owner's"},
    {"threshold", "a share, of all health: 0.3 is 30 %"},
    {"tick", "seconds"},
    {"time", "seconds"},
    {"value", "with `percentage` so many percent more, else so much more: health, points, pixels per second"},
    {"width", "pixels"},
};

constexpr std::pair<Stat, std::string_view> STATS[] = {
    {Stat::Armor, "health that each blow takes less"},
    {Stat::Health, "the most health that he can have; he keeps his share of it"},
    {Stat::DropChance, "how often the dead leave something; only the player's"},
    {Stat::Money, "points for the shop at each level, or a run's coins; only the player's"},
    {Stat::Experience, "what he learns from the dead; only the player's"},
    {Stat::IncomeDamage, "so many percent less harm"},
    {Stat::Speed, "pixels per second"},
    {Stat::AttackSpeed, "the pause between two attacks"},
    {Stat::Damage, "the harm that all his skills do"},
    {Stat::MaxHealth, "the most health that he can have, for `PerLevelBonus`"},
};

std::string join(const auto& parts, std::string_view separator) { return fmt::to_string(fmt::join(parts, separator)); }

std::string wordsOf(const ParameterKey& key) {
  std::vector<std::string_view> words;
  for (const auto& member : key.members) words.push_back(member.name);
  return join(words, ", ");
}

std::string describe(const ParameterKey& key, bool withWords) {
  std::string text = fmt::format("`{}`", key.name);
  if (!key.CanBeLeftOut() && key.owner.empty()) text = fmt::format("**{}**", text);
  if (key.CanBeLeftOut() && *key.otherwise != 0 && !key.members.empty()) {
    std::vector<std::string_view> names;
    for (const auto& member : key.members)
      if (const int32_t all = static_cast<int32_t>(*key.otherwise);
          member.value && (all & member.value) == member.value)
        names.push_back(member.name);
    text += " = " + join(names, "\\|");
  } else if (key.CanBeLeftOut() && *key.otherwise != 0) {
    text += key.kind == ParameterKey::Bool ? " = true" : fmt::format(" = {}", *key.otherwise);
  }
  std::vector<std::string> notes;
  if (withWords) notes.push_back(wordsOf(key));
  if (!key.table.empty()) notes.push_back(fmt::format("a row of {}", key.table));
  if (!key.owner.empty()) notes.push_back(fmt::format("with `{}` {}", key.owner, key.ownerValue));
  return notes.empty() ? text : fmt::format("{} ({})", text, join(notes, "; "));
}

}  // namespace

std::string namesOf(Holders holders) {
  constexpr std::pair<Holders, std::string_view> words[] = {{Cards, "cards"},       {SecretSkills, "secret skills"},
                                                            {Upgrades, "upgrades"}, {Creatures, "creatures"},
                                                            {Enemies, "enemies"},   {SubSkills, "sub-skills"}};
  std::vector<std::string_view> those, others;
  for (const auto& [holder, word] : words) (has(holders, holder) ? those : others).push_back(word);
  if (others.empty()) return "all";
  return others.size() == 1 ? fmt::format("all but {}", others[0]) : join(those, ", ");
}

std::string describeMechanics() {
  constexpr std::pair<Use, std::string_view> groups[] = {
      {Fires, "They fire by themselves, again and again: the row needs a `cooldown`"},
      {ChangesShots,
       "They change what other skills shoot: those named by `triggertags`, or the one that has them in its "
       "`subSkills`"},
      {ChangesSkills, "They change other skills, those named by `triggertags`"},
      {Always, "They only have to be there"}};
  std::map<std::string_view, std::set<std::string>> words;  // by parameter: as each mechanic takes them
  for (const auto& [mechanic, info] : mechanics())
    for (const ParameterKey& key : info.keys) words[key.name].insert(wordsOf(key));

  std::string page =
      "# Mechanics of skills\n\nWhat the `mechanic` of a row in `Database/Skill.json` or `Upgrade.json` does, and the "
      "`parameters` that it reads. Bold ones must be given, the others are 0, false or as shown; "
      "[below](#what-parameters-count) stands what they count. A skill with the tag `Aoe` also needs `radius`, one "
      "with `Knockback` also `speed` and `acceleration`, unless it is `Passive`.\n\n"
      "Not everybody can have every mechanic: *creatures* are the skills with which those whom one plays are born, "
      "*enemies* the skills of all other units, *sub-skills* what stands in the `subSkills` of another row.\n\n"
      "`triggertags` name skills that have one of these tags, or with `Any` all skills. Only for "
      "`StatBonusTriggered` and `PerHitBonus` a skill must have every one of them: name one there.\n\n"
      "What lasts 0 seconds nobody gets: a stun of `[0, 0.5, 1]` comes with the second level.\n\n"
      "`tools/check-content` writes this page.\n";
  for (const auto& [use, title] : groups) {
    page += fmt::format("\n## {}\n\n| mechanic | what it does | parameters | for |\n|---|---|---|---|\n", title);
    for (const auto& [mechanic, info] : mechanics()) {
      if (info.use != use) continue;
      std::vector<std::string> keys;
      for (const ParameterKey& key : info.keys)
        keys.push_back(describe(key, !key.members.empty() && words[key.name].size() > 1));
      page += fmt::format("| `{}` | {}{} | {} | {} |\n", Core::ToString(mechanic), info.what,
                          info.hitsPlace ? " Needs the tag `Aoe`." : "", join(keys, ", "), namesOf(info.holders));
    }
  }
  page += "\n## What parameters count\n\n| parameter | |\n|---|---|\n";
  for (const auto& [name, unit] : UNITS) page += fmt::format("| `{}` | {} |\n", name, unit);
  page += "\n## What stats are\n\n| stat | |\n|---|---|\n";
  for (const auto& [stat, what] : STATS) page += fmt::format("| `{}` | {} |\n", Core::ToString(stat), what);
  page += "\n## Words that parameters take\n\n| parameter | words |\n|---|---|\n";
  for (const auto& [name, lists] : words)
    if (lists.size() == 1 && !lists.begin()->empty()) page += fmt::format("| `{}` | {} |\n", name, *lists.begin());
  return page;
}

}  // namespace Database
