#include "platform/AchievementsManager.h"

#include <charconv>

#include "data/EntityExtensions.h"
#include "database/Kinds.h"
#include "database/Levels.h"
#include "database/RewardRecord.h"
#include "session/SkillTagManager.h"
#include "worlds/WorldManager.h"

namespace Platforms {

using Managers::WorldManager;
using Systems::SkillTagManager;
using namespace Data::Components;
using namespace Data::Messages;
using Database::Upgrade;
using Global::SkillType;
using Global::TutorialKind;
using Global::UnitClass;
using Global::Worlds::GAME;
using Global::Worlds::INPUT;
using Global::Worlds::ROOT;

namespace {

// The reward points that the last reward takes.
int pointsOfAllRewards() {
  int points = 0;
  for (const Database::Reward* row : Database::Reward::FindEntities()) {
    const Database::DTO::Reward reward(*row);
    if (reward.skill || reward.size > 0) points = std::max(points, reward.threshold.Get());
  }
  return points;
}

std::vector<Upgrade*> highestUpgrades() {
  std::vector<Upgrade*> highest;
  for (Upgrade* row : Upgrade::FindEntities())
    if (row->platform().Get() != Database::EXCLUDED_PLATFORM && row->level() <= 1) highest.push_back(row->Max());
  return highest;
}

}  // namespace

AchievementsManager::AchievementsManager(Platforms::Achievements& platform)
    : _platform(platform),
      _profile(WorldManager::Get<Profile>(ROOT)),
      _upgrades(highestUpgrades()),
      _pointsOfAllRewards(pointsOfAllRewards()) {
  World &root = *WorldManager::GetWorld(ROOT), &input = *WorldManager::GetWorld(INPUT);
  auto& tags = root.Get<SkillTagManager>();
  _ofProgram.push_back(WorldManager::SubscribeWorld(GAME, [this](World* game) {
    _ofRun.clear();
    _dyingEnemies.reset();
    _dyingPlayer.reset();
    if (game) Watch(*game);
  }));
  _ofProgram.push_back(
      root.SubscribeWorldComponentChanged<Profile>([this](auto&, auto&, auto&) { OnProfileChanged(); }));
  _ofProgram.push_back(root.Subscribe<ResetDataMessage<Profile>>([this](const auto&) { Register(); }));
  _ofProgram.push_back(
      tags.SkillAdded.Subscribe([this](Entity card, const Skill& skill) { OnSkillAdded(card, skill); }));
  _ofProgram.push_back(tags.UniqueTagsAdded.Subscribe([this](Entity, const Skill&, const auto&) {
    Earn(Type::ReachTagCombination, [this](Row& row) { return HasCombination(row); });
  }));
  _ofProgram.push_back(input.Subscribe<FreeSkillsPanelOpened>([this](const FreeSkillsPanelOpened& opened) {
    Earn(Type::FreeSkillsStars, [&](Row& row) { return row.Threshold() == opened.itemsAmount; });
  }));
  _ofProgram.push_back(
      input.Subscribe<TutorialSpeakerSpecialAnimationMessage>([this](const auto&) { Earn(Type::CreepyGoose); }));
  _ofProgram.push_back(input.Subscribe<CheatCodeMessage>([this](const CheatCodeMessage& message) {
    if (message.cheatCode == CheatCode::Demake) Earn(Type::Demake);
  }));
  Register();
  _platform.GetStates([this](const auto& states) { Reconcile(states); });
}

void AchievementsManager::Register() {
  _pending.clear();
  _ofCreatures.clear();
  _counted.clear();
  for (const auto* creature : Database::PlayerParameters::FindEntities())
    if (creature->unlockCondition()) _ofCreatures.push_back(creature->unlockCondition());

  Rows earned;
  for (Row* row : Row::FindEntities()) {
    const Type type = row->type().Get();
    if (type == Type::Sub) continue;  // comes with another one
    if (!row->excludeFromAchievements() && type != Type::GetAllAchievements) _counted.push_back(row);
    if (IsEarned(row)) {
      earned.push_back(row);
    } else {
      _pending[type].push_back(row);
    }
  }
  // Content may have added further achievements to those that were earned in an earlier version.
  for (Row* row : earned)
    for (Row* sub : row->sub_ach().value_or(Rows()))
      if (!IsEarned(sub)) SetAchievement(*sub);

  Earn(Type::KillUnitClass,
       [this](Row& row) { return _profile.killCountsByClass.Get(row.KindToKill()) >= std::max(row.Threshold(), 1); });
  const auto* demake = Database::Skill::GetEntity("demake_cheat_skill");
  if (demake && _profile.unlockedSkills.Contains(demake->GetId())) Earn(Type::Demake);
  OnProfileChanged();
}

// The platform may know fewer, and may have missed some.
void AchievementsManager::Reconcile(const Platforms::Achievements::States& platform) {
  std::erase_if(_counted, [&](Row* row) { return !platform.contains(row->name()); });
  EarnCollections();
  for (const auto& [name, isEarned] : platform) {
    Row* row = Row::GetEntity(name);
    if (row && !isEarned && IsEarned(row)) _platform.SetAchievement(name);
  }
}

void AchievementsManager::Earn(Type type, Engine::FunctionRef<bool(Row&)> isReached) {
  const auto pending = _pending.find(type);
  if (pending == _pending.end()) return;
  Rows reached;  // one may bring others
  std::erase_if(pending->second, [&](Row* row) {
    if (!isReached(*row)) return false;
    reached.push_back(row);
    return true;
  });
  for (Row* row : reached) SetAchievement(*row);
}

void AchievementsManager::SetAchievement(Row& row) {
  if (!IsEarned(&row)) {
    _profile.achievements[row.GetId()] = true;
    for (Row* sub : row.sub_ach().value_or(Rows()))
      if (!IsEarned(sub)) SetAchievement(*sub);
    _profile.Manager->Save(false);
    EarnCollections();
  }
  _platform.SetAchievement(row.name());
}

// Earns the achievements for having all others of a kind, unless there are none of that kind.
void AchievementsManager::EarnCollections() {
  const auto hasAll = [this](const Rows& rows) {
    return !rows.empty() && std::ranges::all_of(rows, [this](Row* row) { return IsEarned(row); });
  };
  if (hasAll(_ofCreatures)) Earn(Type::UnlockAllQuibs);
  if (hasAll(_counted)) Earn(Type::GetAllAchievements);
}

void AchievementsManager::Watch(World& game) {
  if (!game.Has<RunStains>()) game.Set<RunStains>();
  const auto isEnemy = [](const TargetType& type) { return type.TeamValue() == TargetType::ENEMY; };
  _dyingEnemies = game.GetEntities().With<UnitClass, Dying>().With<TargetType>(isEnemy).AsSet();
  _dyingPlayer = game.GetEntities().With<PlayerComponent, Dying>().AsSet();
  _ofRun.push_back(_dyingEnemies->EntityAdded.Subscribe([this](Entity enemy) { CountKill(enemy); }));
  _ofRun.push_back(_dyingPlayer->EntityAdded.Subscribe([this, &game](Entity) {
    if (game.GetEntities().With<Boss, WinCondition>().Without<Dying, Disposing>().Any()) Earn(Type::DieWithBoss);
  }));
  _ofRun.push_back(
      game.Subscribe<DropCollectedMessage>([&game](const auto&) { game.Get<RunStains>().hasPickedUp = true; }));
  _ofRun.push_back(game.Subscribe<HealthChangedMessage>([&game](const HealthChangedMessage& change) {
    if (change.damage > 0 && change.entity.IsEnabled<PlayerComponent>()) game.Get<RunStains>().hasBeenHurt = true;
  }));
  _ofRun.push_back(game.Subscribe<GameSessionEndedMessage>(
      [this, &game](const GameSessionEndedMessage& end) { OnEnded(game, end.won); }));

  const bool isEndless = game.Get<Global::LevelType>() == Global::LevelType::Survival;
  game.Get<TimeComponent>().tracking = isEndless && !_pending[Type::SurvivalTime].empty();
  _ofRun.push_back(game.SubscribeWorldComponentChanged<TimeComponent>([this](auto&, auto&, TimeComponent& time) {
    if (!time.tracking) return;
    Earn(Type::SurvivalTime, [&](Row& row) { return time.time > float(row.Threshold()); });
    time.tracking = !_pending[Type::SurvivalTime].empty();
  }));
}

void AchievementsManager::CountKill(Entity enemy) {
  const auto unitClass = enemy.Get<UnitClass>();  // not that of his row, if he got up again as somebody else
  const auto* unit = Database::Unit::GetEntity(Data::GetOrDefault<Engine::RowId>(enemy));
  const UnitClass killed = unit && unit->unitClass() == unitClass ? unit->Kind() : unitClass;
  const int count = ++_profile.killCountsByClass[killed];
  _isCounting = true;
  _profile.Manager->Save(false);
  _isCounting = false;
  Earn(Type::KillUnitClass, [&](Row& row) { return row.KindToKill() == killed && row.Threshold() <= count; });
}

void AchievementsManager::OnProfileChanged() {
  if (_isCounting) return;
  const bool hasAllRewards = _profile.rewardsPoints >= _pointsOfAllRewards;
  Earn(Type::UnlockSkill,
       [this](Row& row) { return row.skill() && _profile.unlockedSkills.Contains(row.skill()->GetId()); });
  if (hasAllRewards && _pointsOfAllRewards > 0) Earn(Type::UnlockAllSkills);
  if (HasAllUpgrades()) Earn(Type::AllUpgrades);
  // The last lesson is about choosing among new skills. It never comes to those who have them all.
  const int lesson = _profile.lastClosedTutorial;
  if (lesson >= int(TutorialKind::Deckbuilder) || (lesson >= int(TutorialKind::AbilitiesSell) && hasAllRewards))
    Earn(Type::TutorialComplete);
}

bool AchievementsManager::HasAllUpgrades() const {
  const auto isBought = [this](const Upgrade* row) { return _profile.activeMetaSkills.Contains(row->GetId()); };
  return !_upgrades.empty() && std::ranges::all_of(_upgrades, isBought);
}

void AchievementsManager::OnSkillAdded(Entity card, const Skill& skill) {
  if (!has(card.Get<SkillType>(), SkillType::Summon))
    if (auto* stains = card.GetWorld()->TryGet<RunStains>()) stains->hasOtherSkills = true;
  Earn(Type::ReachSkillLevel,
       [&](Row& row) { return row.skill() && row.skill()->name() == skill.name && row.Threshold() <= skill.level; });
}

bool AchievementsManager::HasCombination(Row& row) const {
  const auto& tags = WorldManager::Get<SkillTagManager>(ROOT);
  return std::ranges::all_of(row.combination().value_or(std::vector<Database::combination*>()), [&](auto* part) {
    return tags.GetTagCount(part->tag().Get(), part->level()) >= part->count();
  });
}

void AchievementsManager::OnEnded(World& game, bool isWon) {
  if (!isWon) return;
  const RunStains stains = game.Get<RunStains>();
  if (!stains.hasPickedUp) Earn(Type::WinWithoutDropCollected);
  if (!stains.hasBeenHurt) Earn(Type::WinWithoutDamaged);
  if (!stains.hasOtherSkills) Earn(Type::WinWithOnlySummons);

  const std::string& name = game.Get<LevelInfo>().levelName;
  int level = 0;
  const auto [end, error] = std::from_chars(name.data(), name.data() + name.size(), level);
  if (error != std::errc() || end != name.data() + name.size()) return;
  Earn(Type::WinLevel, [&](Row& row) { return row.Threshold() == level; });
  if (level == Database::GetOverallLevelCount()) Earn(Type::UnlockAllLevels);
  Earn(Type::WinWithTagCombination, [&](Row& row) { return row.Threshold() == level && HasCombination(row); });
}

}  // namespace Platforms
