#pragma once
// How players rank in the endless mode: the best of all, those around the player, his friends, and himself. Every list
// is remembered until it is asked for again. Nobody waits longer than 15 seconds for an answer: whoever has to do
// without gets what is remembered.

#include <map>

#include "core/Global.h"
#include "engine/Event.h"
#include "platform/GameServices.h"

namespace Platforms {

using Global::LeaderboardType;

// A player on the board. There is one object for each, in whatever lists he stands.
class Entry {
 public:
  Entry(std::string id, std::string name, bool isUser) : Id(std::move(id)), Name(std::move(name)), IsUser(isUser) {}

  const std::string Id, Name;
  const bool IsUser;                                  // the one who plays here
  uint32_t GetPosition() const { return _position; }  // the best has 1
  uint32_t GetValue() const { return _value; }
  const std::shared_ptr<const Engine::Texture>& GetAvatar() const { return _avatar; }  // none until it has come

  // Old news of a lower score changes nothing.
  void Refresh(uint32_t position, uint32_t value);
  void SetAvatar(std::shared_ptr<const Engine::Texture> picture);
  Engine::Event<> AvatarSet;

 private:
  uint32_t _position = 0, _value = 0;
  std::shared_ptr<const Engine::Texture> _avatar;
};

class Leaderboard final : public Engine::Mortal {
 public:
  using Entries = std::vector<std::shared_ptr<Entry>>;

  // Without a user it stays empty.
  Leaderboard(std::shared_ptr<GameServices> services, std::string id, std::string userId);

  int GetMaxEntries() const { return _services->GetMostRows(); }
  Task<Entries> GetEntriesAsync(LeaderboardType type);
  Task<std::shared_ptr<Entry>> GetUserEntryAsync();  // none when he has no score
  // Whether it has arrived. While another score is on its way, its answer counts for both.
  Task<bool> SendUserScoreAsync(uint32_t value);

  const Entries& GetCachedEntries(LeaderboardType type) const { return _lists[static_cast<size_t>(type)].entries; }
  std::shared_ptr<Entry> GetCachedUserEntry() const;

 private:
  // What is asked for once at a time.
  struct Operation {
    std::string_view name;
    bool isActive = false;
  };
  struct List : Operation {
    Entries entries;
  };

  Task<> Perform(Operation& operation, std::function<Task<>()> work);
  Task<> Refresh(List& list);
  Task<> Upload(uint32_t value);
  Task<bool> MaySeeFriends();
  Task<> LoadAvatar(std::string address, std::shared_ptr<Entry> entry);

  const std::shared_ptr<GameServices> _services;
  const std::string _id, _userId;
  List _lists[4] = {{{"GettingTopEntries"}, {}},  // by LeaderboardType, and the player alone
                    {{"GettingAroundUserEntries"}, {}},
                    {{"GettingFriendsEntries"}, {}},
                    {{"GettingUserEntry"}, {}}};
  Operation _upload{"SettingUserEntry"};
  std::map<std::string, std::shared_ptr<Entry>> _everybody;  // by player
  bool _isUploaded = false;
  bool _looksAnew = true;  // past what the service remembers
  std::optional<bool> _maySeeFriends;
};

}  // namespace Platforms
