#pragma once
// What the platform does for the game: who plays, whether others can be reached, and whether the program is in sight. A
// shop or a console brings a set of its own; the offline set serves everywhere.

#include "data/Persistence.h"
#include "engine/loop/Task.h"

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

  bool AreInitialized() const { return platform->IsInitialized() && user->IsInitialized(); }
};

// Needs nothing from outside. `isInitialized`: whether this is what the player expects, or stands in for services that
// have failed.
Services offline(bool isInitialized = true);

// Starts the services of this build and ends when the player is signed in, or can't be. A build for a shop puts its own
// here before the first scene is loaded.
inline std::function<Engine::Task<Services>()> connect = []() -> Engine::Task<Services> { co_return offline(); };

}  // namespace Platforms
