#pragma once
// The player's profile. At each start it is brought in line with the content that is there: which skills exist, and
// which of them rewards have granted.

#include "data/Messages.h"
#include "save/PersistentDataManager.h"

namespace Managers {

using Data::Components::Profile;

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

}  // namespace Managers
