#pragma once
// What the platform knows of achievements, by the names of their rows: which there are, and which it counts as earned.

#include <functional>
#include <map>

#include "platform/GameServices.h"

namespace Platforms {

// The rows that platforms are told of.
std::vector<std::string> achievementNames();

class Achievements final : public Engine::Mortal {
 public:
  using States = std::map<std::string, bool, std::less<>>;  // true: earned

  // Without a user the states are those of this run of the program.
  Achievements(std::shared_ptr<GameServices> services, bool hasUser);

  bool IsInitialized() const { return _isInitialized; }
  // Calls back with the states at once, or when they come. Only the last one who asks waits.
  void GetStates(std::function<void(const States&)> callback);
  // Reports one as earned; false when the platform has none of that name.
  bool SetAchievement(const std::string& name);

 private:
  Task<> Load();
  Task<> Report(std::string name);

  const std::shared_ptr<GameServices> _services;
  const bool _hasUser;
  bool _isInitialized = false;
  States _states;  // all false until the platform has answered
  std::function<void(const States&)> _callback;
};

}  // namespace Platforms
