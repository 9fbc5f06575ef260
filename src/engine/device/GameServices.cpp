#include "engine/device/GameServices.h"

#include "engine/draw/Texture.h"

namespace Engine {
namespace {

// A frame later, as from afar. The service may be gone by then.
template <class T>
Task<T> answer(T value) {
  co_await Wait::frame();
  co_return value;
}

}  // namespace

LocalGameServices::LocalGameServices(const std::vector<std::string>& achievements) {
  for (const std::string& id : achievements) _achievements.push_back({id});
}

Task<std::optional<std::string>> LocalGameServices::SignIn() { return answer(std::optional(players[0].profile.id)); }

Task<std::vector<GameServices::Achievement>> LocalGameServices::LoadAchievements() { return answer(_achievements); }

Task<bool> LocalGameServices::CompleteAchievement(std::string id) {
  const auto found = std::ranges::find(_achievements, id, &Achievement::id);
  if (found == _achievements.end()) return answer(false);
  found->isCompleted = true;
  return answer(true);
}

Task<std::optional<GameServices::Scores>> LocalGameServices::LoadScores(std::string board, ScoresFrom from, ScoresOf of,
                                                                        int rows, bool) {
  Scores scores;
  for (const Player& player : players) {
    if (of == ScoresOf::Friends && !player.isFriend && &player != &players[0]) continue;
    if (const auto score = player.scores.find(board); score != player.scores.end())
      scores.all.push_back({player.profile.id, score->second});
  }
  std::ranges::stable_sort(scores.all, std::greater(), &Score::value);
  for (size_t i = 0; i < scores.all.size(); ++i) scores.all[i].rank = static_cast<uint32_t>(i + 1);

  auto first = scores.all.begin();
  const auto count = std::min<ptrdiff_t>(std::min(rows, GetMostRows()), std::ssize(scores.all));
  if (const auto own = std::ranges::find(scores.all, players[0].profile.id, &Score::player); own != scores.all.end()) {
    scores.own = *own;
    if (from == ScoresFrom::AroundPlayer)
      first += std::clamp<ptrdiff_t>(own - first - count / 2, 0, std::ssize(scores.all) - count);
  }
  scores.all = std::vector(first, first + count);
  return answer(std::optional(std::move(scores)));
}

Task<bool> LocalGameServices::ReportScore(std::string board, int64_t score) {
  int64_t& best = players[0].scores.try_emplace(board, score).first->second;
  best = std::max(best, score);
  return answer(true);
}

Task<bool> LocalGameServices::CanSeeFriends() { return answer(true); }
Task<bool> LocalGameServices::AskForFriends() { return answer(true); }

Task<std::vector<GameServices::Profile>> LocalGameServices::LoadProfiles(std::vector<std::string> wanted) {
  std::vector<Profile> profiles;
  for (const std::string& id : wanted)
    for (const Player& player : players)
      if (player.profile.id == id) profiles.push_back(player.profile);
  return answer(std::move(profiles));
}

// A plain square, of another colour for each address.
Task<std::shared_ptr<const Texture>> LocalGameServices::LoadPicture(std::string address) {
  uint32_t mixed = 0;
  for (const char letter : address) mixed = mixed * 31 + static_cast<uint8_t>(letter);
  const auto picture = std::make_shared<Texture>(32, 32);
  picture->Clear(
      {static_cast<uint8_t>(mixed), static_cast<uint8_t>(mixed >> 8), static_cast<uint8_t>(mixed >> 16), 255});
  return answer(std::shared_ptr<const Texture>(picture));
}

}  // namespace Engine
