#pragma once
// The player's profile. At each start it is brought in line with the content that is there: which skills exist, and
// which of them rewards have granted.

#include "data/Messages.h"
#include "database/Tables.h"
#include "save/PersistentDataManager.h"

namespace Save {

using Data::Components::Profile;

// The player's, from the start of the program to its end.
Profile& getProfile();

class ProfileManager final : public PersistentDataManager<Profile> {
 public:
  explicit ProfileManager(World& world);

 private:
  void FirstRun(Profile& profile) override;
  void Upgrade(Profile& profile) override;
  void OnLoaded() override;
  void On(const Data::Messages::CheatCodeMessage& message);

  Engine::Subscription _cheatCodes;
};

// Unlocks what the points of a profile have reached, and takes back what they haven't. What a reward has granted, it
// keeps; others draw from the rest.
void grantRewards(Profile& profile);

// At once, whoever asks for it while the game goes on: what fails is logged, and tried again later. Nobody has to stop
// for a full disk.
void trySave(const Profile& profile);

}  // namespace Save
