#include "database/ContentCheck.h"

#include "core/VectorUtils.h"
#include "database/NumberTexts.h"
#include "database/ParameterKeys.h"

namespace Database {
namespace {

// Mechanics that fire by themselves, again and again.
constexpr Mechanic ACTIVE[] = {Mechanic::Homing,   Mechanic::Boomerang, Mechanic::Linear,       Mechanic::FixedAngle,
                               Mechanic::MeleeAoe, Mechanic::Summon,    Mechanic::Meteorite,    Mechanic::ShockWave,
                               Mechanic::Charge,   Mechanic::Instant,   Mechanic::EffectTrigger};

// Rows that code finds by name.
const std::pair<std::string_view, std::vector<std::string_view>> NAMED_ROWS[] = {
    {"Achievement", {"all_levels"}},
    {"Drop", {"Goose", "Shop LevelUp"}},
    {"Effect", {"Stun", "OnFire", "Shield", "ShieldBlink", "SilencerAreaPre", "level-up"}},
    {"EnemyPack20", {"Phase1", "Phase2", "Phase3", "Phase4", "Phase5"}},
    {"Level", {"1", "20"}},
    {"PlayerParameters", {"3"}},
    {"Shake", {"explosion_drop", "player_damage"}},
    {"Shop", {"main", "goose"}},
    {"Skill", {"pickup_flower", "pickup_phone", "demake_cheat_skill"}},
    {"Unit", {"Vakar2", "Vakar3", "Vakar4", "Vakar5"}},
};

// Parameters that a mechanic reads only where another one has this value.
struct Case {
  Mechanic mechanic;
  std::string_view key, value;
  std::vector<std::string_view> needed;
};
const Case CASES[] = {{Mechanic::Instant, "type", "angle", {"angle"}},
                      {Mechanic::DataHandler, "handlerType", "ModifyStat", {"stat", "value", "duration"}},
                      {Mechanic::DataHandler, "handlerType", "Damage", {"damageAmount"}}};

bool fits(const ParameterKey& key, const std::string& text) {
  switch (key.kind) {
    case ParameterKey::Float:
      return readAnyFloat(text).has_value();
    case ParameterKey::Int:
      return readInt(text).has_value();
    case ParameterKey::Bool:
      return readBool(text).has_value();
    case ParameterKey::Float2:
      return Core::TryToFloat2(text).has_value();
    case ParameterKey::SkillId:
      return static_cast<bool>(RowId::FromText(text));
    case ParameterKey::Word:
      break;
  }
  if (!key.table.empty()) return repository().FindTable(key.table)->Find(text);
  std::string_view rest = text;
  while (!key.members.empty() && !rest.empty()) {
    const size_t end = std::min(rest.find('|'), rest.size());
    const std::string_view name = Engine::Detail::trimmed(rest.substr(0, end));
    if (std::ranges::count(key.members, name, &Engine::EnumMember<int32_t>::name) == 0) return false;
    rest.remove_prefix(std::min(end + 1, rest.size()));
  }
  return true;
}

class Check {
 public:
  std::vector<Engine::TableMistake> Run() {
    CheckNamedRows();
    Projectile::ForEachEntity([this](Projectile& row) {
      Expect(row.acceleration() == 0 || row.maxSpeed() > 0, row, "maxSpeed", "must be above 0 with an acceleration");
    });
    SkillPreparation::ForEachEntity([this](SkillPreparation& row) {
      const bool isRay = row.type().Get() == PreparationType::Ray;
      const std::string link = row.link().value_or("");
      const bool exists = isRay ? Projectile::GetEntity(link) != nullptr : Effect::GetEntity(link) != nullptr;
      Expect(exists, row, "link", fmt::format("there is no {} \"{}\"", isRay ? "Projectile" : "Effect", link));
    });
    Skill::ForEachEntity([this](Skill& row) { CheckSkill(row); });
    Unit::ForEachEntity([this](Unit& row) {
      Expect(row.damage() == 0 || row.attackSpeed() > 0, row, "attackSpeed", "must be above 0 for a unit with damage");
    });
    Drop::ForEachEntity([this](Drop& row) { CheckParameters(row, parametersOfDrop(row.name()), "this pickup"); });
    DropPool::ForEachEntity(
        [this](DropPool& row) { Expect(row.drops().has_value(), row, "drops", "a pool needs drops"); });
    EnemyPackRule::ForEachEntity([this](EnemyPackRule& row) {
      const LocatorType type = row.Type().Get();
      Expect(type != LocatorType::None, row, "Type", "says where units appear");
      CheckParameters(row, parametersOf(type), Core::ToString(type));
    });
    Achievement::ForEachEntity([this](Achievement& row) { CheckAchievement(row); });
    Level::ForEachEntity([this](Level& row) { CheckLevel(row); });
    CheckShops();
    Upgrade::ForEachEntity([this](Upgrade& row) {
      CheckParameters(row, parametersOf(row.mechanic().Get()), Core::ToString(row.mechanic().Get()), {"cooldown"});
      Expect(row.level() == 1 || row.Previous(), row, "level", "the level before it is missing");
    });
    Unlock::ForEachEntity([this](Unlock& row) {
      CheckParameters(row, parametersOf(row.mechanic().Get()), Core::ToString(row.mechanic().Get()));
    });
    SkillUnlock::ForEachEntity([this](SkillUnlock& row) {
      Expect(row.PlatformSkill(), row, "skill", "no skill of the list fits this device");
    });
    return std::move(_mistakes);
  }

 private:
  void Expect(bool holds, const Row& row, std::string_view field, std::string_view what) {
    if (holds) return;
    const Engine::Table& table = row.GetTable();
    std::string name = row.name();
    if (table.GetSchema().isKeyedByLevel)
      name += fmt::format("@{}", table.Get<int32_t>(*table.FindField("level"), row.GetIndex()));
    _mistakes.push_back({table.GetName() + ".json", name, std::string(field), std::string(what)});
  }

  void CheckNamedRows() {
    for (const auto& [table, names] : NAMED_ROWS)
      for (const std::string_view name : names)
        if (!repository().FindTable(table)->Find(name))
          _mistakes.push_back(
              {fmt::format("{}.json", table), std::string(name), "", "the game needs a row of this name"});
  }

  void CheckParameters(Row& row, const ParameterKeys& keys, std::string_view reader,
                       std::initializer_list<std::string_view> others = {}) {
    for (const ParameterKey& key : keys) {
      const Text text = row.GetParameter(key.name);
      Expect(text || !key.isRequired, row, key.name, fmt::format("is missing; {} needs it", reader));
      Expect(!text || fits(key, *text), row, key.name, fmt::format("cannot be \"{}\"", text.value_or("")));
    }
    for (const std::string& name : row.GetParameterNames()) {
      const bool isKnown = std::ranges::count(keys, name, &ParameterKey::name) || std::ranges::count(others, name);
      Expect(isKnown, row, name, fmt::format("{} has no such parameter", reader));
    }
  }

  void CheckSkill(Skill& row) {
    const Mechanic mechanic = row.mechanic().Get();
    const SkillType tags = row.tags().Get();
    Expect(mechanic != Mechanic::None, row, "mechanic", "says what the skill does");
    ParameterKeys keys = parametersOf(mechanic);
    const auto add = [&](std::string_view name, bool isRequired = true) {
      const auto known = std::ranges::find(keys, name, &ParameterKey::name);
      if (known == keys.end()) {
        keys.push_back({name, isRequired});
      } else {
        known->isRequired |= isRequired;
      }
    };
    if (has(tags, SkillType::Aoe) && !has(tags, SkillType::Passive)) {
      add("radius");
      add("mult", false);
    }
    if (has(tags, SkillType::Knockback) && !has(tags, SkillType::Passive)) {
      add("speed");
      add("acceleration");
    }
    for (const Case& one : CASES)
      if (one.mechanic == mechanic && row.GetParameter(one.key) == std::string(one.value))
        for (const std::string_view name : one.needed) add(name);
    CheckParameters(row, keys, Core::ToString(mechanic));

    const bool isActive = std::ranges::count(ACTIVE, mechanic) > 0;
    Expect(
        row.isActive() == isActive, row, "isActive",
        isActive ? "must be true for a skill that fires by itself" : "only skills that fire by themselves are active");
    Expect(mechanic != Mechanic::ShockWave || row.projectile(), row, "projectile",
           "a shock wave needs one to carry it");
    Expect(row.level() == 1 || Skill::GetEntityByKeyNameAndLevel(row.name(), row.level() - 1), row, "level",
           "the level before it is missing");
  }

  void CheckAchievement(Achievement& row) {
    const AchievementType type = row.type().Get();
    const bool combines =
        type == AchievementType::ReachTagCombination || type == AchievementType::WinWithTagCombination;
    Expect(!combines || row.combination(), row, "combination", "says which tags are asked for");
    if (type != AchievementType::WinLevel && type != AchievementType::FreeSkillsStars) return;
    const Achievement* first = Achievement::FindEntity(
        [&](const Achievement& other) { return other.type().Get() == type && other.Threshold() == row.Threshold(); });
    Expect(first == &row, row, "threshold", fmt::format("is that of {} already", first->name()));
  }

  void CheckLevel(Level& row) {
    Engine::Table* packs = IEnemyPack::GetTable(row.enemyTable().Get());
    if (!packs) return Expect(false, row, "enemyTable", "names the table of the level's waves");
    for (const auto& [field, text] : {std::pair("map", row.map()), std::pair("origin", row.origin())})
      Expect(text && !text->empty(), row, field, "is missing");
    if (row.type().Get() == LevelType::Survival) return;
    bool canBeWon = false;
    for (int i = 0; i < packs->Count(); ++i) {
      const auto& pack = static_cast<IEnemyPack&>(packs->At(i));
      canBeWon |= pack.winCondition() && !pack.platformDisabled();
    }
    Expect(canBeWon, row, "enemyTable", fmt::format("{} has no wave with a winCondition", packs->GetName()));
  }

  void CheckShops() {
    Shop::ForEachEntity([this](Shop& row) {
      Expect(row.level() == 1 || Shop::GetEntityByKeyNameAndLevel(row.name(), row.level() - 1), row, "level",
             "the level before it is missing");
      Expect(row.level() != 1 || row.pool(), row, "pool", "the first level needs one");
      Expect(row.name() != "main" || row.sellCosts().size() == 3, row, "sellCosts",
             "one price for each level of a skill");
    });
  }

  std::vector<Engine::TableMistake> _mistakes;
};

}  // namespace

std::vector<Engine::TableMistake> CheckContent() { return Check().Run(); }

}  // namespace Database
