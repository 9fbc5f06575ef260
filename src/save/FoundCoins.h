#pragma once
// Coins are the player's as soon as he finds them. A run that goes on from its file finds the last ones once more, so
// then they are taken back. A small file beside the profile tells which run that is, and how many they are: neither
// other runs nor the file of another machine take anything away.

#include "engine/loop/Background.h"
#include "save/RunSaving.h"

namespace Save {

// Tells a run from all others, and from itself at other times.
std::string momentOf(const Norvec::World& run);

class FoundCoins {
 public:
  explicit FoundCoins(Norvec::World& root);

  // The run stands still, and has been given to its file.
  void NoteRun(const std::string& moment, SavePace pace);
  // Tells what has been found since from what is going to be spent, or has been.
  void Count();
  // The run has been read from its file, and goes on from there.
  void TakeBack(const std::string& moment);

 private:
  struct Note {
    std::string moment;  // at which the run was written
    int coins = 0;       // that the player had at the last count
    int found = 0;       // between the two
    bool operator==(const Note&) const = default;
  };

  Note Read() const;
  void Write(const Note& note, SavePace pace);

  Norvec::World& _root;
  Note _note;
  Engine::Background::Errand _writing;
};

}  // namespace Save
