#pragma once
// The player's profile. At each start it is brought in line with the content that is there: which skills exist, and
// which of them rewards have granted.
// Its file also tells how far it has come with the run that is kept, so that they agree whenever the program is killed.

#include "data/Messages.h"
#include "database/Tables.h"
#include "save/PersistentDataManager.h"

namespace Save {

using Data::Components::Profile;

// The player's, from the start of the program to its end.
Profile& getProfile();

// A component of the game world: tells a run from all others, and is saved with it.
struct RunName {
  SAVED(List)
  uint32_t value = 0;
};

// What only holds for the profile that is written with it. Whoever brings his profile to another machine, where a run
// is kept, loses nothing and hears nothing twice.
struct ProfileNotes {
  SAVED(Map)
  uint32_t run = 0;                        // the last one that was played, by its name,
  int32_t coinsOfRun = 0;                  // and how many of the coins come from it
  std::vector<uint8_t> endedRun;           // the mark of the file that is left of a run; empty once it is gone
  bool tellsAnnounced = false;             // earlier versions didn't: then the player knows all that he has
  Core::ListSet<Engine::RowId> announced;  // unlocked, and the player has been told
};

class ProfileManager final : public PersistentDataManager<Profile> {
 public:
  explicit ProfileManager(World& world);

  ProfileNotes notes;  // whoever changes them saves the profile

  // Coins are the player's as soon as he finds them. To be called before the run that is played goes,
  void CountCoins();
  // and when one comes back from its file: it will find the last ones once more, so they are taken back.
  void MatchCoins(const World& run);

  // The kept run is over, or gives way to another. It counts as gone at once, but its file stays until the profile is
  // safe: whoever is killed before has both as they were.
  void ForgetRun();
  // Nobody goes on with what has ended.
  void RemoveEndedRun();

 private:
  void FirstRun(Profile& profile) override;
  void Upgrade(Profile& profile) override;
  void OnLoaded() override;
  void OnSaved() override { RemoveEndedRun(); }
  void WriteRest(ValueWriter& writer) override;
  void ReadRest(ValueReader& reader) override;
  void On(const Data::Messages::CheatCodeMessage& message);

  Engine::Subscription _cheatCodes;
};

// Unlocks what the points of a profile have reached, and takes back what they haven't. What a reward has granted, it
// keeps; others draw from the rest.
void grantRewards(Profile& profile);

// At once, whoever asks for it while the game goes on: what fails is logged, and tried again later. Nobody has to stop
// for a full disk. True when it is on the disk.
bool trySave(const Profile& profile);

}  // namespace Save
