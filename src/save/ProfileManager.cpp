/*
 * Keeps the player's profile in step with the game's content and with the run in progress. The
 * constructor loads it: a new record passes through `FirstRun`, one of another version through
 * `Upgrade`, and either way `OnLoaded` then removes what is missing, works out the unlocked skills
 * anew with `grantRewards` and trims the decks. Changes ask for a save at the end of a frame.
 * Notes about the run are written behind the record in the same file, so that its coins can be
 * matched and an ended run removed later.
 */
#include "save/ProfileManager.h"

#include "core/RND.h"
#include "database/RewardRecord.h"
#include "save/Decks.h"
#include "save/SaveGameManager.h"
#include "worlds/WorldManager.h"

namespace Save {

using Data::Components::GameStatistics;
using Managers::WorldManager;

namespace {

using namespace Data::Messages;
using Core::ListSet;
using Database::Skill;
using Engine::RowId;

using Reward = Database::DTO::Reward;

bool isGranted(RowId id) {
  const Skill* skill = Skill::GetEntity(id);
  return skill && skill->platform().Get() != Database::EXCLUDED_PLATFORM;
}

// Takes out what content no longer has; true when there was anything.
bool forgetMissing(Data::Components::Profile& profile) {
  bool changed = false;
  std::vector<RowId> empty;
  // Rewards to be dropped are only collected here, since removing them would disturb the map while
  // it is being walked.
  for (auto& [reward, skills] : profile.unlockedSkillsByReward) {
    changed |= skills.RemoveIf([](RowId id) { return !isGranted(id); }) > 0;
    if (skills.IsEmpty() || !Database::Reward::GetEntity(reward)) empty.push_back(reward);
  }
  // `|=` calls `Remove` every time, where `||` would stop removing after the first change.
  for (const RowId reward : empty) changed |= profile.unlockedSkillsByReward.Remove(reward);
  changed |= profile.activeMetaSkills.RemoveIf([](RowId id) { return !Database::Upgrade::GetEntity(id); }) > 0;
  return changed;
}

// Enemies without a class of their own were counted together while Puppets were the only ones.
bool countPuppetsApart(Data::Components::Profile& profile) {
  const int old = profile.killCountsByClass.Get(Global::UnitClass::Universal);
  const auto* puppet = Database::Unit::GetEntity("Puppet");
  if (old == 0 || !puppet) return false;
  profile.killCountsByClass.Remove(Global::UnitClass::Universal);
  // Added to what is there: 12 old kills and 3 of the Puppet's class make 15.
  profile.killCountsByClass[puppet->Kind()] += old;
  return true;
}

// The rewards that the points have reached, in the order in which they grant their skills: by threshold, but of those
// that draw from the same skills the highest first.
std::vector<std::unique_ptr<Reward>> reachedRewards(int points) {
  std::vector<std::unique_ptr<Reward>> rewards;
  for (const Database::Reward* row : Database::Reward::FindEntities()) {
    auto reward = std::make_unique<Reward>(*row);
    if (reward->threshold > 0 && reward->threshold <= points && (reward->skill || reward->size > 0))
      rewards.push_back(std::move(reward));
  }
  // Stable, so rewards with equal thresholds keep the order of the content.
  std::stable_sort(rewards.begin(), rewards.end(),
                   [](const auto& a, const auto& b) { return a->threshold.Get() < b->threshold.Get(); });
  // Turns each group with a common pool round within its own places. Thresholds 10, 20 and 30,
  // where the first and last share a pool, become 30, 20, 10. A reward without a pool matches
  // nothing, not even itself, and stays.
  for (size_t first = 0; first < rewards.size(); ++first) {
    const auto drawsFromTheSame = [&](size_t i) {
      return rewards[i]->pool && rewards[i]->pool == rewards[first]->pool;
    };
    std::vector<size_t> places;
    for (size_t i = 0; i < rewards.size(); ++i)
      if (drawsFromTheSame(i)) places.push_back(i);
    // A group is handled at its first place only; at a later one it would be turned back again.
    if (places.empty() || places.front() != first) continue;  // none, or turned round already
    for (size_t i = 0; i < places.size() / 2; ++i)
      std::swap(rewards[places[i]], rewards[places[places.size() - 1 - i]]);
  }
  return rewards;
}

int sizeOf(const Reward& reward) { return reward.skill ? 1 : reward.size.Get(); }

// Even what its pool no longer holds.
void keepWhatIsGranted(const Reward& reward, ListSet<RowId>& granted, ListSet<RowId>& unlocked) {
  // Drops what is unlocked already, by default, by cheat or by a reward earlier in the order, so
  // that no skill fills two rewards. A reward with a fixed skill keeps no other.
  granted.RemoveIf([&](RowId id) { return unlocked.Contains(id) || (reward.skill && reward.skill->GetId() != id); });
  for (const RowId id : granted) unlocked.Add(id);
}

// Draws what the reward still lacks, from those skills of these rewards that nobody has granted.
void draw(const Reward& reward, std::span<const std::unique_ptr<Reward>> from, ListSet<RowId>& granted,
          ListSet<RowId>& unlocked) {
  std::vector<RowId> choice;
  const auto offer = [&](const Skill* skill) {
    if (!unlocked.Contains(skill->GetId())) choice.push_back(skill->GetId());
  };
  for (const auto& other : from) {
    if (other->skill) offer(other->skill);
    if (!other->skill && other->pool) std::ranges::for_each(*other->pool, offer);
  }
  // A skill can be offered twice when several rewards share a pool. Drawing it again adds nothing
  // to the sets, but every turn takes one entry out of `choice`, so the loop ends. With a size of
  // 3 and one skill kept, two are drawn if there are enough.
  while (granted.Count() < sizeOf(reward) && !choice.empty()) {
    const auto drawn = choice.begin() + Core::RND::Instance().Next(static_cast<int>(choice.size()));
    granted.Add(*drawn);
    unlocked.Add(*drawn);
    choice.erase(drawn);
  }
}

// Creatures and levels are new once they are unlocked, as upgrades are.
template <class T>
void markLocked(Data::Components::Profile& profile) {
  T::ForEachEntity([&](T& row) {
    const Database::Achievement* condition = row.unlockCondition();
    // Rows without a condition aren't marked, nor are those whose achievement has been reached.
    if (condition && !profile.achievements.Get(condition->GetId())) profile.newUnlockedMetaSkills.Add(row.GetId());
  });
}

void addOnce(std::vector<RowId>& list, RowId id) {
  if (std::find(list.begin(), list.end(), id) == list.end()) list.push_back(id);
}

}  // namespace

Profile& getProfile() { return WorldManager::Get<Profile>(Global::Worlds::ROOT); }

void grantRewards(Data::Components::Profile& profile) {
  // Rebuilt from nothing, with default and cheat skills first, so that no reward is spent on a
  // skill the player has anyway.
  profile.unlockedSkills = {};
  for (const Skill* skill : Database::Reward::GetDefaultSkills()) profile.unlockedSkills.Add(skill->GetId());
  for (const RowId id : profile.cheatSkills) profile.unlockedSkills.Add(id);

  // Emptying the map takes the skills from rewards that the points no longer reach.
  const auto before = std::exchange(profile.unlockedSkillsByReward, {});
  const auto rewards = reachedRewards(profile.rewardsPoints);
  auto& byReward = profile.unlockedSkillsByReward;
  // Every reward keeps its old skills before any draws new ones; otherwise an early draw could
  // take a skill that a later reward has already given.
  for (const auto& reward : rewards)
    keepWhatIsGranted(*reward, byReward[reward->Id] = before.Get(reward->Id), profile.unlockedSkills);
  // First each from its own skill or pool alone. Only what is still lacking is drawn from all
  // reached rewards in the next loop.
  for (const auto& reward : rewards) draw(*reward, {&reward, 1}, byReward[reward->Id], profile.unlockedSkills);
  for (const auto& reward : rewards) {
    ListSet<RowId>& granted = byReward[reward->Id];
    // An earlier version may have granted its skills elsewhere, and left others there.
    if (reward->pool) draw(*reward, rewards, granted, profile.unlockedSkills);
    if (granted.Count() < sizeOf(*reward))
      Engine::Log::error("Not enough skills in reward with {} threshold", reward->threshold.Get());
    // The lookups above create entries even for rewards that got nothing. Left in, they would look
    // like a change to `OnLoaded` at every load.
    if (granted.IsEmpty()) byReward.Remove(reward->Id);
  }
}

bool trySave(const Data::Components::Profile& profile) try {
  // A profile without a manager has nowhere to be written, and counts as saved.
  if (profile.Manager) profile.Manager->Save(true);
  return true;
} catch (const std::exception& error) {
  Engine::Log::exception(error);
  return false;
}

ProfileManager::ProfileManager(World& world)
    : PersistentDataManager(world, {.name = "profile.bin",
                                    .form = FileForm::Encrypted,
                                    .minVersionToLoad = Version::FromText("0.5.0"),
                                    .minTimeBetweenPersists = 10'000}) {
  // Virtual calls reach the steps of this class only now that the base is constructed. The
  // subscription comes after it, so that a cheat code finds a loaded profile.
  Load();
  _cheatCodes = world.Subscribe<CheatCodeMessage>([this](const CheatCodeMessage& message) { On(message); });
}

void ProfileManager::FirstRun(Profile& profile) {
  // Marked in advance, before they are unlocked. Of the upgrades, those above level 1 are left
  // out.
  for (const Skill* skill : Database::Reward::GetAllSkills()) profile.newUnlockedSkills.Add(skill->GetId());
  for (const Database::Upgrade* upgrade : Database::Upgrade::FindEntities())
    if (upgrade->level() <= 1) profile.newUnlockedMetaSkills.Add(upgrade->GetId());
  markLocked<Database::PlayerParameters>(profile);
  markLocked<Database::Level>(profile);
}

void ProfileManager::Upgrade(Profile& profile) {
  for (const Skill* skill : Database::Reward::GetAllSkills())
    if (!profile.unlockedSkills.Contains(skill->GetId())) profile.newUnlockedSkills.Add(skill->GetId());
  for (const Database::Upgrade* upgrade : Database::Upgrade::FindEntities()) {
    const Database::Achievement* condition = upgrade->unlockCondition();
    // Unlike on a first run, an upgrade without a condition isn't marked.
    if (upgrade->level() <= 1 && condition && !profile.achievements.Get(condition->GetId()))
      profile.newUnlockedMetaSkills.Add(upgrade->GetId());
  }
  markLocked<Database::PlayerParameters>(profile);
  markLocked<Database::Level>(profile);
}

void ProfileManager::OnLoaded() {
  Profile& profile = GetData();
  for (const Skill* skill : Database::Reward::GetAllSkills()) addOnce(profile.allSkills, skill->GetId());
  for (const RowId id : profile.cheatSkills) addOnce(profile.allSkills, id);

  // Has to come before `grantRewards`, which would keep missing skills as granted instead of
  // drawing others in their place.
  bool changed = forgetMissing(profile);
  changed |= countPuppetsApart(profile);
  // Copied after the cleaning, which reports its own changes, to tell whether granting altered
  // anything.
  const auto granted = profile.unlockedSkillsByReward;
  grantRewards(profile);
  changed |= profile.unlockedSkillsByReward != granted;

  for (auto& deck : profile.decks)
    changed |= std::erase_if(deck.skills, [&](RowId id) { return !profile.unlockedSkills.Contains(id); }) > 0;
  // After the locked skills are taken out, so that the decks are filled with their gaps known.
  changed |= Decks::fill(profile);
  if (changed) Save(false);
}

void ProfileManager::WriteRest(ValueWriter& writer) {
  // Counted at the moment of writing, so that the notes and the coins in the profile belong to the
  // same state.
  CountCoins();
  write(writer, notes);
}

void ProfileManager::ReadRest(ValueReader& reader) { notes = read<ProfileNotes>(reader); }

void ProfileManager::CountCoins() {
  const World* run = WorldManager::GetWorld(Global::Worlds::GAME);
  // Without a run the notes keep the last one, which `MatchCoins` needs after a restart.
  if (!run || !run->Has<RunName>() || !run->Has<GameStatistics>()) return;
  notes.run = run->Get<RunName>().value;
  notes.coinsOfRun = run->Get<GameStatistics>().coins;
}

void ProfileManager::MatchCoins(const World& run) {
  const auto* name = run.TryGet<RunName>();
  if (!name || name->value != notes.run) return;
  // The run may have been saved earlier or later than the profile. With 40 noted and 55 in the
  // run, the profile gains 15; with 30 it loses 10, but never falls below 0. The new count is
  // noted at once, so a second call changes nothing.
  const int coins = run.Get<GameStatistics>().coins, more = coins - std::exchange(notes.coinsOfRun, coins);
  if (more == 0) return;
  GetData().coins.Set(std::max(GetData().coins + more, 0));
  Save(false);
}

void ProfileManager::ForgetRun() {
  auto& saves = _world.Get<SaveGameManager>();
  if (!saves.HasSavedGame(SaveGameManager::KEPT_RUN)) return;
  // Taken before `Forget`, while the mark can still be asked for. It tells `RemoveEndedRun` which
  // save to delete.
  notes.endedRun = saves.GetMark(SaveGameManager::KEPT_RUN);
  saves.Forget(SaveGameManager::KEPT_RUN);
  Save(false);
}

void ProfileManager::RemoveEndedRun() {
  auto* saves = _world.TryGet<SaveGameManager>();
  if (!saves || notes.endedRun.empty()) return;
  const bool isThere = saves->GetMark(SaveGameManager::KEPT_RUN) == notes.endedRun;  // no other has taken its place
  // If deleting fails, the note stays for another attempt. If another save stands there, only the
  // note goes.
  if (!isThere || saves->Delete(SaveGameManager::KEPT_RUN)) notes.endedRun.clear();
}

void ProfileManager::On(const CheatCodeMessage& message) {
  if (message.cheatCode != CheatCode::Demake) return;
  const Skill* skill = Skill::GetEntity("demake_cheat_skill");
  Profile& profile = GetData();
  // `Add` returns false for a skill that is there already, so entering the code again does
  // nothing.
  if (!skill || !profile.cheatSkills.Add(skill->GetId())) return;
  Engine::Log::message("Cheat code from demake activated.");
  addOnce(profile.allSkills, skill->GetId());
  // Unlocked directly, without granting anew; later calls of `grantRewards` take it from
  // `cheatSkills`.
  profile.unlockedSkills.Add(skill->GetId());
  profile.newUnlockedSkills.Add(skill->GetId());
  if (auto* sounds = _world.TryGet<Data::ISoundManager>()) sounds->PlayOneShot("cheats_demake", {}, 0, 1);
  Save(false);
}

}  // namespace Save
