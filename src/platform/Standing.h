#pragma once
// Keeps the player's place in the endless mode up to date: brings his best score to the board, once more if the board
// has lost it, and his place there into the profile.

#include "ecs/World.h"
#include "platform/Services.h"

namespace Platforms {

class Standing final : public Engine::Mortal {
 public:
  // To be made when the root world and the input world stand, and to go before them.
  explicit Standing(const Services& services);

 private:
  Task<> Refresh();

  const std::shared_ptr<INetworkManager> _network;
  const std::shared_ptr<Leaderboard> _leaderboard;
  Norvec::World& _root;
  Engine::Subscription _connected, _runEnded;
};

}  // namespace Platforms
