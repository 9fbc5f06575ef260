#include "platform/Leaderboard.h"

#include "engine/Log.h"
#include "engine/draw/Texture.h"

namespace Platforms {

constexpr int TIMEOUT_SECONDS = 15;
constexpr size_t USER = 3;  // among the lists

void Entry::Refresh(uint32_t position, uint32_t value) {
  if (value < _value) return;
  _position = position;
  _value = value;
}

void Entry::SetAvatar(std::shared_ptr<const Engine::Texture> picture) {
  _avatar = std::move(picture);
  AvatarSet();
}

Leaderboard::Leaderboard(std::shared_ptr<GameServices> services, std::string id, std::string userId)
    : _services(std::move(services)), _id(std::move(id)), _userId(std::move(userId)) {}

Task<Leaderboard::Entries> Leaderboard::GetEntriesAsync(LeaderboardType type) {
  List& list = _lists[static_cast<size_t>(type)];
  const Task<> refreshing = Perform(list, [this, &list] { return Refresh(list); });
  co_await refreshing;
  co_return list.entries;
}

Task<std::shared_ptr<Entry>> Leaderboard::GetUserEntryAsync() {
  const Task<> refreshing = Perform(_lists[USER], [this] { return Refresh(_lists[USER]); });
  co_await refreshing;
  co_return GetCachedUserEntry();
}

Task<bool> Leaderboard::SendUserScoreAsync(uint32_t value) {
  const Task<> sending = Perform(_upload, [this, value] { return Upload(value); });
  co_await sending;
  co_return _isUploaded;
}

std::shared_ptr<Entry> Leaderboard::GetCachedUserEntry() const {
  return _lists[USER].entries.empty() ? nullptr : _lists[USER].entries.front();
}

// Work that takes too long goes on, and may still fill the lists.
Task<> Leaderboard::Perform(Operation& operation, std::function<Task<>()> work) {
  if (operation.isActive) {
    while (operation.isActive) co_await Engine::Wait::frame();
    co_return;
  }
  operation.isActive = true;
  try {
    const Task<> working = work();
    const Task<bool> waiting = Engine::waitFor(working, TIMEOUT_SECONDS);
    if (!co_await waiting)
      Engine::Log::error("Timeout on {} for {} leaderboard (exceeded {}s)", operation.name, _id, TIMEOUT_SECONDS);
    if (working.IsDone()) working.GetResult();
  } catch (const std::exception& error) {
    Engine::Log::exception(error, _id);
  }
  operation.isActive = false;
}

Task<> Leaderboard::Refresh(List& list) {
  const bool isFriends = &list == &_lists[static_cast<size_t>(LeaderboardType::Friends)];
  const bool isTop = isFriends || &list == &_lists[static_cast<size_t>(LeaderboardType::Top)];
  const bool isUser = &list == &_lists[USER];

  bool isAllowed = !_userId.empty();
  if (isAllowed && isFriends) {
    const Task<bool> asking = MaySeeFriends();
    isAllowed = co_await asking;
  }
  std::vector<GameServices::Score> scores;
  if (isAllowed) {
    const auto loading = _services->LoadScores(_id, isTop ? ScoresFrom::Top : ScoresFrom::AroundPlayer,
                                               isFriends ? ScoresOf::Friends : ScoresOf::Everybody,
                                               isUser ? 1 : GetMaxEntries(), std::exchange(_looksAnew, false));
    auto answer = co_await loading;
    if (answer && isUser) answer->all.clear();  // nobody else's score is taken for his
    if (answer && isUser && answer->own) answer->all.push_back(*answer->own);
    if (answer) scores = std::move(answer->all);
  }
  std::vector<std::string> strangers;
  for (const auto& score : scores)
    if (!_everybody.contains(score.player)) strangers.push_back(score.player);
  std::vector<GameServices::Profile> profiles;
  if (!strangers.empty()) {
    const auto loading = _services->LoadProfiles(strangers);
    profiles = co_await loading;
  }

  Entries entries;
  for (const auto& [player, value, rank] : scores) {
    std::shared_ptr<Entry>& entry = _everybody[player];
    if (!entry) {
      const auto profile = std::ranges::find(profiles, player, &GameServices::Profile::id);
      const bool isKnown = profile != profiles.end();
      entry = std::make_shared<Entry>(player, isKnown ? profile->name : "Username", player == _userId);
      if (isKnown && !profile->picture.empty()) LoadAvatar(profile->picture, entry);
    }
    entry->Refresh(rank, static_cast<uint32_t>(std::clamp<int64_t>(value, 0, UINT32_MAX)));
    entries.push_back(entry);
  }
  list.entries = std::move(entries);
}

Task<> Leaderboard::Upload(uint32_t value) {
  _isUploaded = false;
  if (_userId.empty()) co_return;
  _looksAnew = true;
  const Task<bool> reporting = _services->ReportScore(_id, value);
  _isUploaded = co_await reporting;
  _looksAnew = true;
}

// A refusal is asked about again the next time.
Task<bool> Leaderboard::MaySeeFriends() {
  if (!_maySeeFriends) {
    const Task<bool> looking = _services->CanSeeFriends();
    _maySeeFriends = co_await looking;
  }
  if (!*_maySeeFriends) {
    const Task<bool> asking = _services->AskForFriends();
    _maySeeFriends = co_await asking;
  }
  co_return *_maySeeFriends;
}

Task<> Leaderboard::LoadAvatar(std::string address, std::shared_ptr<Entry> entry) {
  if (address.starts_with("http://")) address.insert(address.begin() + 4, 's');
  const auto loading = _services->LoadPicture(address);
  const auto picture = co_await loading;
  if (picture) entry->SetAvatar(picture);
}

}  // namespace Platforms
