#include <fstream>
#include <set>

#include <gmock/gmock.h>

#include "assets/EntityFacade.h"
#include "data/Markers.h"
#include "data/Passives.h"
#include "data/Projectiles.h"
#include "data/Shop.h"
#include "database/Database.h"
#include "ecs/EntityContainers.h"
#include "engine/Log.h"

namespace DataAccess {
namespace {

using testing::ElementsAre;

std::string shortName(std::string_view name) {
  std::string text(name.substr(0, name.find('<')));
  text.erase(0, text.rfind(':') + 1);
  if (const size_t arguments = name.find('<'); arguments != name.npos) text += name.substr(arguments);
  return text;
}

std::string describe(const Engine::ValueType& type, const void* value) {
  using Engine::ValueKind;
  std::string text;
  switch (type.kind) {
    case ValueKind::Bool:
      return *static_cast<const bool*>(value) ? "true" : "false";
    case ValueKind::Integer:
      return std::to_string(type.ReadInteger(value));
    case ValueKind::Float:
      return fmt::format("{:g}", *static_cast<const float*>(value));
    case ValueKind::Text:
      return *static_cast<const std::string*>(value);
    case ValueKind::Enumeration: {
      const auto number = static_cast<int32_t>(type.ReadInteger(value));
      const auto member = std::ranges::find(type.names, number, &Engine::EnumMember<int32_t>::value);
      return member == type.names.end() ? std::to_string(number) : std::string(member->name);
    }
    case ValueKind::Struct:
      for (const Engine::ValueField& field : type.fields)
        text += (text.empty() ? "" : " ") + describe(*field.type, field.In(value));
      return text;
    case ValueKind::List:
      for (size_t i = 0; i < type.count(value); ++i)
        text += (i == 0 ? "" : ", ") + describe(*type.element, type.at(value, i));
      return "[" + text + "]";
    case ValueKind::Wrapped:
      return describe(*type.element, type.at(value, 0));
    case ValueKind::Opaque:
      break;
  }
  return "?";
}

// An entity's components in the order of their names, each with its values; those switched off stand in brackets.
// What ties it to its surroundings (owner, links, identifiers) is left out.
std::string describe(Entity entity) {
  const std::set<std::string> links = {"Owner", "ChildSkill", "Skill", "RowId", "ScenoComponent", "IDamageBridge"};
  std::set<std::string> lines;
  for (const Norvec::ComponentType* type : Norvec::ComponentType::All()) {
    if (!entity.Has(*type) || links.contains(shortName(type->name))) continue;
    std::string line = shortName(type->name);
    if (!type->isFlag) line += " " + describe(type->value(), entity.Get(*type));
    lines.insert(entity.IsEnabled(*type) ? line : "(" + line + ")");
  }
  std::string text;
  for (const std::string& line : lines) text += line + "\n";
  return text;
}

struct FactoriesTest : testing::Test {
  FactoriesTest() {
    world.Set(LevelInfo{"1", "3"});
    world.Set(Components::Shopping::Shop{.pointsPerLevel = 4});
  }
  static void Use(const std::filesystem::path& folder) {
    for (const auto& mistake : Database::Load(folder)) ADD_FAILURE() << mistake.ToText();
    Database::InitUnmanagedParameters();
  }

  Entity MakeOwner(uint32_t side) {
    const Entity eOwner = world.CreateEntity();
    eOwner.Set(TargetType{side});
    if (side == TargetType::PLAYER) eOwner.Set<PlayerComponent>();
    return eOwner;
  }
  std::vector<Entity> ChildrenOf(Entity eSkill) {
    std::vector<Entity> children;
    world.ForEachEntity([&](Entity entity) {
      if (entity.Has<ChildSkill>() && entity.Get<ChildSkill>().parent == eSkill) children.push_back(entity);
    });
    return children;
  }

  World world;
  Engine::SceneObject& original = Engine::CreateObject("unit");
};

// The game's own content.
TEST_F(FactoriesTest, MakeEntitiesOfEveryRow) {
  Use("content/Database");
  Engine::LogCapture log;
  const Entity ePlayer = MakeOwner(TargetType::PLAYER), eEnemy = MakeOwner(TargetType::ENEMY);
  Database::Skill::ForEachEntity([&](Database::Skill& row) {
    for (const Entity eOwner : {ePlayer, eEnemy}) SkillFactory::Create(row, world, eOwner, 0);
  });
  Database::Upgrade::ForEachEntity(
      [&](Database::Upgrade& row) { EntityFacade::TryGetSkillFromUpgrade(world, row.GetId(), ePlayer); });
  Database::Unit::ForEachEntity(
      [&](Database::Unit& row) { EntityFacade::GetUnit(world, row, TargetType{TargetType::ENEMY}, {}, original); });
  Database::Projectile::ForEachEntity([&](Database::Projectile& row) { ProjectileFactory::Create(row, world); });
  Database::Effect::ForEachEntity([&](Database::Effect& row) { EffectFactory::Create(row, world); });
  Database::Drop::ForEachEntity([&](Database::Drop& row) {
    EXPECT_NE(DropFactory::Create(row, world).Get<PickupType>(), PickupType::Undefined) << row.name();
  });
  Database::Level::ForEachEntity([&](Database::Level& row) { EntityFacade::CreateRulesets(world, row); });
  EntityFacade::CreateUnlocks(world);
  for (const auto& line : log.lines) ADD_FAILURE() << line.text;
  EXPECT_EQ(world.GetEntities().With<Constructing>().AsSet()->Count(), 0);
}

TEST_F(FactoriesTest, MakeSkillsWithTheirChildren) {
  Use("content/Database");
  const Entity eFireball = EntityFacade::GetSkill(world, "fireball", 2, MakeOwner(TargetType::PLAYER), 5);
  EXPECT_EQ(describe(eFireball), R"((Disabled)
(DoesNotStack)
(InProgressSkill)
(SoundClip ignite  true None)
(WaitingInteraction None)
ActiveSkill
Attack 28
Cooldown 2
Cooling 0
Cost 2
Quality 3
Radius 1000
Ranged fireball
SkillAnimationInfo None
SkillType 53
SortingOrder 5
TargetType 2
)");
  const std::vector<Entity> children = ChildrenOf(eFireball);
  ASSERT_EQ(children.size(), 2);
  EXPECT_EQ(describe(children[0]), "SkillType None\nSplash 34 0.7\nWorksOnParent\n");
  EXPECT_EQ(children[1].Get<Skill>().name, "burning");
  EXPECT_TRUE(children[1].Has<WorksOnParent>());

  const Entity eFlower = EntityFacade::GetSkill(world, "pickup_flower", 1, MakeOwner(TargetType::PLAYER), 0);
  EXPECT_EQ(eFlower.Get<RowId>(), Database::Skill::GetEntityByKeyNameAndLevel("flower burst", 1)->GetId());

  const Entity eSpit = EntityFacade::GetSkill(world, "spit spore", 1, MakeOwner(TargetType::ENEMY), 0);
  EXPECT_EQ(eSpit.Get<TargetType>().value, TargetType::PLAYER);
  EXPECT_EQ(eSpit.Get<RangeLimit>().value, 150);
  EXPECT_TRUE(eSpit.IsEnabled<OutOfRange>());
  EXPECT_FALSE(eSpit.Has<Cost>());
}

TEST_F(FactoriesTest, MakeUnits) {
  Use("content/Database");
  const Entity eFridge =
      EntityFacade::GetUnit(world, UnitClass::FridgeMan, TargetType{TargetType::ENEMY}, {3, 4}, original);
  EXPECT_EQ(describe(eFridge), R"((Busy)
(Casting)
(DamageAccumulator [])
(OutOfRange)
(Stunned)
Armor 3
ExperienceProvider 8
Health 150 150
IncomeDamageModifier 0
Interactor false
KnockbackReceiver false
KnockingAround
LineOfSight 0 1
Position 3 4 0 3 0 5.65686
RVOAgent 17 15 8
TargetType 65538
UnitAnimationInfo false 0
UnitClass FridgeMan
UnitShadow L
UnmanagedEnum<Global::Units::UnitType> Regular
Velocity 0 0 0
)");
  EXPECT_EQ(eFridge.Get<ScenoComponent>().object->transform.GetPosition(), toWorld({3, 4}));
  std::vector<std::string> belongings;
  world.ForEachEntity([&](Entity entity) {
    if (entity.Has<Owner>() && entity.Get<Owner>().value == eFridge) belongings.push_back(describe(entity));
  });
  EXPECT_THAT(belongings,
              ElementsAre("(InProgressSkill)\n(WaitingInteraction None)\nActiveSkill\nAttack 18\nCooldown 2\n"
                          "Cooling 0\nRadius 8\nSkillAnimationInfo Attack\nSkillType Melee\nTargetType 1\n",
                          "(Knockback 60 -180 60)\nMarker<Data::Components::Traits::KnockingAround> ?\n"));

  const Entity ePlayer = EntityFacade::GetUnit(world, "Novice", TargetType{TargetType::PLAYER}, {}, original);
  EXPECT_EQ(ePlayer.Get<PlayerComponent>().speed, 72);
  EXPECT_EQ(ePlayer.Get<RVOAgent>().speed, 0);
  EXPECT_EQ(ePlayer.Get<ExperienceReceiver>().mult, 1);
  EXPECT_FALSE(ePlayer.Has<KnockbackReceiver>());
  EXPECT_FALSE(
      EntityFacade::GetUnit(world, "Zombie", TargetType{TargetType::PLAYER}, {}, original).Has<ExperienceProvider>())
      << "allies bring no experience";
}

TEST_F(FactoriesTest, MakeProjectiles) {
  Use("content/Database");
  EXPECT_EQ(describe(EntityFacade::GetProjectile(world, "meteor")), R"((SoundClip hit-meteor  true None)
(Velocity 0 0 -80)
(WaitingInteraction Dispose)
AcceptsModifications
Bounce 0 1 0.1 0 true
Expiring 0
Interactor false
Lifetime 3
Projectile 0 0
ProjectileCollision 30 0 0 []
ProjectileLauncher meteor
VerticalAcceleration 240
)");
  EXPECT_FALSE(EntityFacade::GetProjectile(world, "warning ray").Has<ProjectileCollision>());
}

TEST_F(FactoriesTest, MakeEffectsPickupsAndWaves) {
  Use("content/Database");
  EXPECT_EQ(describe(EntityFacade::GetEffect(world, "lava")), R"((WaitingInteraction Dispose)
AcceptsModifications
EffectCreator Lava false true true 0
Interactor true
)");
  EXPECT_EQ(describe(EntityFacade::GetDrop(world, Database::Drop::Require("Explosive").GetId())),
            R"(Drop explosive
Explosive 60 120 120 -400 0
PickupType Explosive
basic_string<char> Explosive
)");

  const Database::Level& level = Database::Level::Require("1");
  EntityFacade::CreateRulesets(world, level);
  std::map<std::string, const Database::IEnemyPack*> rows;
  EntityFacade::ForEachRuleset(level, [&](const Database::IEnemyPack& row) { rows[row.name()] = &row; });
  std::map<std::string, Entity> waves;
  world.ForEachEntity([&](Entity entity) {
    if (entity.Has<RuleSet>()) waves[entity.Get<std::string>()] = entity;
  });
  const RuleSet& wall = waves["zombie wall"].Get<RuleSet>();
  EXPECT_EQ(dynamic_cast<const ExactTimeRule&>(*wall.timingRules[0]).Time, rows["zombie wall"]->startTime());
  EXPECT_EQ(dynamic_cast<const WallRule&>(*wall.locatorRules[1]).Distance, 18);
  EXPECT_THAT(wall.units, ElementsAre(Database::Unit::Require("Zombie").GetId()));
  EXPECT_EQ(wall.unitsCount, rows["zombie wall"]->number());
  EXPECT_TRUE(waves["boss"].Has<WinCondition>() && waves["boss"].Get<RuleSet>().isBossPack);
}

// Rows of their own for the cases that the content doesn't have.
struct SmallFactoriesTest : FactoriesTest {
  ~SmallFactoriesTest() override { std::filesystem::remove_all(folder); }

  void Use(std::initializer_list<std::pair<std::string, std::string>> files) {
    std::filesystem::create_directories(folder);
    for (const auto& [table, rows] : files) std::ofstream(folder / (table + ".json")) << rows;
    FactoriesTest::Use(folder);
  }
  Entity MakeSkill(std::string_view name, uint32_t side = TargetType::PLAYER) {
    return EntityFacade::GetSkill(world, name, 1, MakeOwner(side), 0);
  }

  const std::filesystem::path folder = std::filesystem::temp_directory_path() / fmt::format("factories-{}", getpid());
};

TEST_F(SmallFactoriesTest, FollowTheRulesOfSingleMechanics) {
  Use({{"Effect",
        R"([{ "name": "flash", "address": "f", "groundHeight": 5 }, { "name": "pool", "ground": true, "groundHeight": 5, "triggerType": "Event" }])"},
       {"Unit", R"([{ "name": "bee" }])"},
       {"Skill", R"([
          { "name": "fan", "mechanic": "FixedAngle", "parameters": { "damage": 1, "angle": 0, "number": 3 } },
          { "name": "single", "mechanic": "FixedAngle", "parameters": { "damage": 1, "angle": 0 } },
          { "name": "bees", "mechanic": "Summon", "parameters": { "radius": 1, "unit": "bee" } },
          { "name": "traitors", "mechanic": "Summon", "parameters": { "radius": 1, "unit": "bee", "targetType": 2 } },
          { "name": "push", "mechanic": "ShockWave", "parameters": { "effectLink": "flash", "pushSpeed": 30 } },
          { "name": "flash", "mechanic": "EffectTrigger", "parameters": { "effect": "flash", "damage": -1 } },
          { "name": "pool", "mechanic": "EffectTrigger", "parameters": { "effect": "pool", "offset": [1, 2] } },
          { "name": "aim", "mechanic": "Instant", "parameters": { "damage": 1, "type": "VELOCITY" } },
          { "name": "shield", "mechanic": "ShieldOnDeath", "cooldown": 9, "parameters": { "time": 2 } },
          { "name": "parent", "mechanic": "Stun", "subSkills": ["strong", "single"], "combineWith": ["shield"], "parameters": { "duration": 1 } },
          { "name": "strong", "platform": "Strong", "mechanic": "Stun", "parameters": { "duration": 1 } },
          { "name": "wide", "mechanic": "Homing", "tags": "Aoe", "parameters": { "damage": 1 } },
          { "name": "nothing" }])"}});
  const std::vector<Entity> duplicators = ChildrenOf(MakeSkill("fan"));
  ASSERT_EQ(duplicators.size(), 1);
  EXPECT_EQ(duplicators[0].Get<Bonus>().value, 2);
  EXPECT_TRUE(ChildrenOf(MakeSkill("single")).empty());

  EXPECT_EQ(MakeSkill("bees").Get<TargetType>().value, TargetType::PLAYER) << "what the summoner is";
  EXPECT_EQ(MakeSkill("traitors").Get<TargetType>().value, TargetType::ENEMY);

  const Entity ePush = MakeSkill("push");
  EXPECT_FALSE((ePush.Has<Markable<Attack, ShockWave>>()));
  EXPECT_EQ((ePush.Get<Markable<Knockback, ShockWave>>().value), (Knockback{30, -180, 30}));

  const Entity eFlash = MakeSkill("flash"), ePool = MakeSkill("pool");
  EXPECT_EQ(eFlash.Get<EffectLauncher>().triggerType, TriggerType::End);
  EXPECT_EQ(eFlash.Get<EffectLauncher>().groundHeight, 0);
  EXPECT_FALSE(eFlash.Has<Attack>());
  EXPECT_EQ(ePool.Get<EffectLauncher>().triggerType, TriggerType::Event);
  EXPECT_EQ(ePool.Get<EffectLauncher>().groundHeight, 5);
  EXPECT_EQ(ePool.Get<Offset>().value, glm::vec2(1, 2));

  EXPECT_TRUE((MakeSkill("aim").Has<Marker<Velocity>>()));
  EXPECT_FALSE(MakeSkill("shield").Has<Cooling>());

  const std::vector<Entity> children = ChildrenOf(MakeSkill("parent"));
  ASSERT_EQ(children.size(), 2) << "without the one for another device";
  EXPECT_TRUE(children[0].Has<WorksOnParent>());
  EXPECT_FALSE(children[1].Has<WorksOnParent>());

  EXPECT_THROW(MakeSkill("wide"), Engine::Error);
  Engine::LogCapture log;
  MakeSkill("nothing");
  ASSERT_EQ(log.lines.size(), 1);
  EXPECT_EQ(log.lines[0].text, "There is no case for skill None in the switch");
}

TEST_F(SmallFactoriesTest, MakeRuleSetsOfAWave) {
  Use({{"Unit", R"([{ "name": "bird", "flying": true, "type": "Boss, SpawnAlways" }])"},
       {"EnemyPackRule", R"([{ "name": "ring", "Type": "Circle", "parameters": { "radius": 9 } },
                             { "name": "near", "Type": "MapSpawnPoints", "parameters": { "kind": "closest" } },
                             { "name": "unknown" }])"},
       {"EnemyPackEmpty", R"([
          { "name": "once", "unit_": "bird", "startTime": 30, "endTime": 30, "number": 2 },
          { "name": "spread", "unit_": "bird", "startTime": 10, "endTime": 60, "rules": ["near"], "winCondition": true },
          { "name": "ring", "unit_": "bird", "startTime": 1, "rules": ["ring"] },
          { "name": "two", "unit_": "bird", "startTime": 1, "rules": ["near", "near"] },
          { "name": "off", "unit_": "bird", "startTime": 1, "disabled": true },
          { "name": "skipped", "unit_": "bird", "startTime": 1, "rules": ["unknown"] }])"},
       {"Level",
        R"([{ "name": "1", "enemyTable": "EnemyPackEmpty", "spawnedUnitsThresholdWeak": 7 }, { "name": "2" }])"}});
  Engine::LogCapture log;
  const Database::Level& level = *Database::Level::GetEntity("1");
  EntityFacade::CreateRulesets(world, level);
  ASSERT_EQ(log.lines.size(), 1);
  EXPECT_EQ(log.lines[0].text, "Skip rule type 'None'");
  EXPECT_EQ(world.Get<Components::Spawning::Setup>().spawnedUnitsThreshold, 7);

  std::vector<std::string> sets;
  world.ForEachEntity([&](Entity entity) {
    const RuleSet* rules = entity.TryGet<RuleSet>();
    if (!rules) return;
    EXPECT_EQ(rules->targetType.value, TargetType::FLYING | TargetType::ENEMY);
    EXPECT_TRUE(rules->isBossPack);
    sets.push_back(fmt::format("{} {} {}{}{}", entity.Get<std::string>(),
                               Core::ToString(rules->timingRules[0]->GetTimingType()),
                               Core::ToString(rules->locatorRules[0]->GetLocatorType()),
                               entity.Has<Simplified>() ? " simple" : "", entity.Has<WinCondition>() ? " win" : ""));
  });
  EXPECT_THAT(sets, ElementsAre("once ExactTime RandomRadius simple", "spread Interval MapSpawnPoints simple win",
                                "ring ExactTime Circle", "two ExactTime MapSpawnPoints",
                                "skipped ExactTime RandomRadius simple"));

  const RowId bird = Database::Unit::GetEntity("bird")->GetId();
  EXPECT_EQ(EntityFacade::TryGetPackForUnit(level, bird)->name(), "skipped");
  EXPECT_EQ(EntityFacade::TryGetPackForUnit(level, RowId::Of("fish")), nullptr);
  try {
    EntityFacade::CreateRulesets(world, *Database::Level::GetEntity("2"));
    ADD_FAILURE();
  } catch (const Engine::ArgumentError& error) {
    EXPECT_STREQ(error.what(), "Level 2 has an unknown enemy table value None");
  }
}

TEST_F(SmallFactoriesTest, AnswerWhichLevelsAreOpen) {
  Use({{"Achievement", R"([{ "name": "a" }, { "name": "all_levels" }])"},
       {"Level", R"([{ "name": "4", "type": "Default" }, { "name": "5", "type": "Default", "unlockCondition": "a" },
                     { "name": "6", "disabled": true }, { "name": "Endless", "type": "Survival", "unlockCondition": "all_levels" }])"}});
  const RowId a = Database::Achievement::GetEntity("a")->GetId(),
              all = Database::Achievement::GetEntity("all_levels")->GetId();
  EXPECT_EQ(EntityFacade::GetOverallLevelCount(), 2);
  EXPECT_EQ(EntityFacade::GetLastUnlockedLevel({}), "4");
  EXPECT_EQ(EntityFacade::GetLastUnlockedLevel({{a, false}}), "4");
  EXPECT_EQ(EntityFacade::GetLastUnlockedLevel({{a, true}}), "5");
  EXPECT_FALSE(EntityFacade::UnlockedAllLevels({{a, true}}));
  EXPECT_TRUE(EntityFacade::UnlockedAllLevels({{all, true}}));
}

}  // namespace
}  // namespace DataAccess
