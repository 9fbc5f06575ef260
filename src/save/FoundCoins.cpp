#include "save/FoundCoins.h"

#include <sstream>

#include "core/RND.h"
#include "engine/Log.h"
#include "save/ProfileManager.h"

namespace Save {

using Platforms::Files::IFileManager;

static std::filesystem::path fileIn(const IFileManager& files) { return files.Dirpath() / "coins.txt"; }

std::string momentOf(const World& run) {
  const float time = run.Get<Data::Components::TimeComponent>().time;
  return fmt::format("{:x}-{}", run.Get<Core::RND>().mathRandom, time);
}

FoundCoins::FoundCoins(World& root) : _root(root), _note(Read()) { Count(); }

void FoundCoins::NoteRun(const std::string& moment, SavePace pace) {
  Write({.moment = moment, .coins = _root.Get<Profile>().coins}, pace);
}

void FoundCoins::Count() {
  if (_note.moment.empty()) return;
  const int coins = _root.Get<Profile>().coins;
  Write({_note.moment, coins, _note.found + std::max(coins - _note.coins, 0)}, SavePace::Later);
}

void FoundCoins::TakeBack(const std::string& moment) {
  Count();
  if (_note.moment != moment || _note.found == 0) return;
  Profile& profile = _root.Get<Profile>();
  profile.coins.Set(std::max(profile.coins - _note.found, 0));
  NoteRun(moment, SavePace::AtOnce);  // first: if the program is killed now, they still count as found
  profile.Manager->Save(false);
}

FoundCoins::Note FoundCoins::Read() const try {
  const auto& files = _root.Get<IFileManager>();
  if (!files.FileExists(fileIn(files))) return {};
  const auto bytes = files.Read(fileIn(files), FileForm::Bytes);
  std::istringstream text(std::string(bytes.begin(), bytes.end()));
  Note note;
  return text >> note.moment >> note.coins >> note.found ? note : Note();
} catch (const std::exception& error) {  // the player keeps them all
  Engine::Log::exception(error);
  return {};
}

// Notes that can wait may have failed unheard, so the last one is always written.
void FoundCoins::Write(const Note& note, SavePace pace) try {
  if (std::exchange(_note, note) == note && pace == SavePace::Later) return;
  const auto write = [&files = _root.Get<IFileManager>(), note] {
    const std::string text = fmt::format("{} {} {}\n", note.moment, note.coins, note.found);
    files.Write(fileIn(files), FileForm::Bytes, std::vector<uint8_t>(text.begin(), text.end()));
  };
  _writing.Finish();
  if (pace == SavePace::AtOnce) return write();
  _writing.Begin(write, [](const std::string&) {});
} catch (const std::exception& error) {
  Engine::Log::exception(error);
}

}  // namespace Save
