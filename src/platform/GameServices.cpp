#include "platform/GameServices.h"

#include "core/TextUtils.h"
#include "engine/Log.h"
#include "engine/draw/Sprite.h"
#include "engine/scene/Assets.h"
#include "save/FileManager.h"

namespace Platforms {
namespace {

constexpr std::string_view FILE_NAME = "services.bin";
constexpr std::string_view PLAYER = "player";

// A frame later, as from afar. The service may be gone by then.
template <class T>
Task<T> answer(T value) {
  co_await Engine::Wait::frame();
  co_return value;
}

bool write(const std::filesystem::path& folder, std::span<const uint8_t> packed) try {
  Files::PCFileManager(folder).Write(folder / FILE_NAME, Files::FileForm::Encrypted, packed);
  return true;
} catch (const std::exception& error) {
  Engine::Log::exception(error, "scores and achievements");
  return false;
}

}  // namespace

LocalGameServices::LocalGameServices(std::filesystem::path folder, std::vector<std::string> achievements)
    : _folder(std::move(folder)), _achievements(std::move(achievements)) {
  Files::PCFileManager files(_folder);
  try {
    _record = Save::unpack<Record>(files.Read(_folder / FILE_NAME, Files::FileForm::Encrypted));
  } catch (const Engine::FileNotFoundError&) {
  } catch (const Files::FileAccessError& error) {  // it may be whole
    Engine::Log::exception(error, "scores and achievements");
  } catch (const std::exception& error) {
    Engine::Log::exception(error, "scores and achievements");
    std::error_code ignored;
    rename(_folder / FILE_NAME, _folder / fmt::format("{}.damaged", FILE_NAME), ignored);
  }
}

std::string LocalGameServices::GetName() const { return Core::TextUtils::HandleKey("Platform.ThisDevice"); }

Task<std::optional<std::string>> LocalGameServices::SignIn() { return answer(std::optional(std::string(PLAYER))); }

Task<std::vector<GameServices::Achievement>> LocalGameServices::LoadAchievements() {
  std::vector<Achievement> all;
  for (const std::string& name : _achievements) all.push_back({name, _record.achievements.Contains(name)});
  return answer(std::move(all));
}

Task<bool> LocalGameServices::CompleteAchievement(std::string name) {
  if (std::ranges::find(_achievements, name) == _achievements.end()) return answer(false);
  if (_record.achievements.Add(name)) ++_changes;
  return _written == _changes ? answer(true) : Keep();
}

Task<std::optional<GameServices::Scores>> LocalGameServices::LoadScores(std::string board, ScoresFrom from, ScoresOf of,
                                                                        int rows, bool) {
  Scores scores;
  if (const int64_t* own = _record.scores.Find(board)) scores.all.push_back({std::string(PLAYER), *own});
  for (const Rival& rival : rivals)
    if (of == ScoresOf::Everybody || rival.isFriend) scores.all.push_back({rival.profile.id, rival.score});
  std::ranges::stable_sort(scores.all, std::greater(), &Score::value);
  for (size_t i = 0; i < scores.all.size(); ++i) scores.all[i].rank = static_cast<uint32_t>(i + 1);

  auto first = scores.all.begin();
  const auto count = std::min<ptrdiff_t>(std::min(rows, GetMostRows()), std::ssize(scores.all));
  if (const auto own = std::ranges::find(scores.all, PLAYER, &Score::player); own != scores.all.end()) {
    scores.own = *own;
    if (from == ScoresFrom::AroundPlayer)
      first += std::clamp<ptrdiff_t>(own - first - count / 2, 0, std::ssize(scores.all) - count);
  }
  scores.all = std::vector(first, first + count);
  return answer(std::optional(std::move(scores)));
}

Task<bool> LocalGameServices::ReportScore(std::string board, int64_t score) {
  const int64_t* best = _record.scores.Find(board);
  if (!best || *best < score) {
    _record.scores[board] = score;
    ++_changes;
  }
  return _written == _changes ? answer(true) : Keep();
}

Task<bool> LocalGameServices::CanSeeFriends() { return answer(true); }
Task<bool> LocalGameServices::AskForFriends() { return answer(true); }

Task<std::vector<GameServices::Profile>> LocalGameServices::LoadProfiles(std::vector<std::string> players) {
  std::vector<Profile> profiles;
  for (const std::string& id : players) {
    if (id == PLAYER) profiles.push_back({id});
    for (const Rival& rival : rivals)
      if (rival.profile.id == id) profiles.push_back(rival.profile);
  }
  return answer(std::move(profiles));
}

// Addresses are those of sprites.
Task<std::shared_ptr<const Engine::Texture>> LocalGameServices::LoadPicture(std::string address) {
  const auto sprite = Engine::Assets::load<Engine::Sprite>(address);
  const auto picture = std::make_shared<Engine::Texture>(sprite->size.x, sprite->size.y);
  picture->Copy(*sprite->texture, sprite->corner.x, sprite->corner.y, sprite->size.x, sprite->size.y, 0, 0);
  return answer(std::shared_ptr<const Engine::Texture>(picture));
}

// Writes one state of the record after another, so that the latest stays. When writing fails, the record is written
// again with whatever is reported next.
Task<bool> LocalGameServices::Keep() {
  while (_isWriting) co_await Engine::Wait::frame();
  if (_written == _changes) co_return true;
  _isWriting = true;
  const std::filesystem::path folder = _folder;
  const std::vector<uint8_t> packed = Save::pack(_record);
  const int changes = _changes;
  co_await Engine::toBackground{};
  const bool isWritten = write(folder, packed);
  co_await Engine::toMain{};
  _isWriting = false;
  if (isWritten) _written = changes;
  co_return isWritten;
}

}  // namespace Platforms
