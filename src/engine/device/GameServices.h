#pragma once
// The service that knows players beyond this device: who they are, what they have achieved, how they rank. Each shop
// for programs has one of its own; the game talks to all of them in these words. Answers come on the main loop.

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/Enum.h"
#include "engine/loop/Task.h"

namespace Engine {

class Texture;

ENUM(ScoresFrom, Top, AroundPlayer)
ENUM(ScoresOf, Everybody, Friends)

class GameServices {
 public:
  struct Achievement {
    std::string id;
    bool isCompleted = false;
  };
  struct Profile {
    std::string id, name;
    std::string picture;  // its address; empty without one
  };
  struct Score {
    std::string player;
    int64_t value = 0;
    uint32_t rank = 0;  // the best has 1
  };
  struct Scores {
    std::optional<Score> own;
    std::vector<Score> all;  // by rank
  };

  virtual ~GameServices() = default;

  // The player's id; nothing when it fails or is refused.
  virtual Task<std::optional<std::string>> SignIn() = 0;

  virtual Task<std::vector<Achievement>> LoadAchievements() = 0;
  virtual Task<bool> CompleteAchievement(std::string id) = 0;  // whether it was taken

  virtual int GetMostRows() const = 0;  // that one question about scores may ask for
  // Of all times; nothing when the service doesn't answer. It may remember answers, unless it shall look anew.
  virtual Task<std::optional<Scores>> LoadScores(std::string board, ScoresFrom from, ScoresOf of, int rows,
                                                 bool anew) = 0;
  virtual Task<bool> ReportScore(std::string board, int64_t score) = 0;

  virtual Task<bool> CanSeeFriends() = 0;
  virtual Task<bool> AskForFriends() = 0;  // asks the player for the permission
  virtual Task<std::vector<Profile>> LoadProfiles(std::vector<std::string> players) = 0;
  virtual Task<std::shared_ptr<const Texture>> LoadPicture(std::string address) = 0;  // none when it can't be had
};

// Stands in where there is no service: everything works, nobody else plays, and all is forgotten with the program.
class LocalGameServices final : public GameServices {
 public:
  struct Player {
    Profile profile;
    bool isFriend = false;
    std::map<std::string, int64_t> scores;  // by board
  };
  // The one who plays is the first. Whoever wants to see a full leaderboard adds others.
  std::vector<Player> players{{.profile = {.id = "player", .name = "Player"}}};

  explicit LocalGameServices(const std::vector<std::string>& achievements);

  Task<std::optional<std::string>> SignIn() override;
  Task<std::vector<Achievement>> LoadAchievements() override;
  Task<bool> CompleteAchievement(std::string id) override;
  int GetMostRows() const override { return 25; }
  Task<std::optional<Scores>> LoadScores(std::string board, ScoresFrom from, ScoresOf of, int rows, bool anew) override;
  Task<bool> ReportScore(std::string board, int64_t score) override;
  Task<bool> CanSeeFriends() override;
  Task<bool> AskForFriends() override;
  Task<std::vector<Profile>> LoadProfiles(std::vector<std::string> wanted) override;
  Task<std::shared_ptr<const Texture>> LoadPicture(std::string address) override;

 private:
  std::vector<Achievement> _achievements;
};

}  // namespace Engine
