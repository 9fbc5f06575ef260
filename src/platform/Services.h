#pragma once
// What the platform does for the game: who plays, whether others can be reached, whether the program is in sight, what
// has been achieved and how players rank.

#include "data/Persistence.h"
#include "platform/Achievements.h"
#include "platform/Leaderboard.h"

namespace Platforms {

class IUserManager {
 public:
  virtual ~IUserManager() = default;
  virtual bool IsInitialized() const = 0;  // somebody is signed in
  virtual void OnControllerDisconnect() {}
};

class INetworkManager {
 public:
  virtual ~INetworkManager() = default;
  virtual bool HasConnection() const = 0;
  virtual Engine::Task<bool> UserCanUseOnlineFeatures() = 0;
  Engine::Event<> Connected;
};

class ILifecycleManager {
 public:
  virtual ~ILifecycleManager() = default;
  virtual Global::LifecycleState GetState() const = 0;
  virtual void OnFocusChanged(bool hasFocus) = 0;
  virtual void Update() {}
  Engine::Event<Global::LifecycleState> StateChanged;
};

struct Services {
  std::shared_ptr<Data::IPlatform> platform;
  std::shared_ptr<ILifecycleManager> lifecycle;
  std::shared_ptr<IUserManager> user;
  std::shared_ptr<INetworkManager> network;
  std::shared_ptr<Achievements> achievements;
  std::shared_ptr<Leaderboard> leaderboard;  // of the endless mode

  bool AreInitialized() const { return platform->IsInitialized() && user->IsInitialized(); }
};

// Whom this build speaks to. A build for a shop puts its own here before the first scene is loaded.
std::shared_ptr<GameServices> makeLocalGameServices();
inline std::function<std::shared_ptr<GameServices>()> makeGameServices = makeLocalGameServices;

// Ends when the player is signed in, or can't be. To be called when the tables are there.
Engine::Task<Services> connect();

}  // namespace Platforms
