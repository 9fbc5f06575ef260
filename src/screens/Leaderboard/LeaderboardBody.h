#pragma once
// One list of the leaderboard, with what stands in its place while it is empty, on its way or out of reach.

#include "screens/Leaderboard/LeaderboardEntry.h"
#include "ui/kit/KeyScrolls.h"

namespace Screens {

using Global::LeaderboardType;

// Where a list stands, as seen from the player's own row.
ENUM(ListPlace, OnTop, BelowTop, AboveUser, OnUser, BelowUser)

class LeaderboardBody final : public Engine::Component {
 public:
  LeaderboardType GetType() const { return Type; }
  ListPlace GetPlace() const { return _place; }
  bool IsUserSeen() const { return _isUserSeen; }
  Engine::Event<> Scrolled;  // to another place, or the player's own row came into sight or went
  bool HasUser() const { return _userPlace.has_value(); }
  uint32_t GetUserPosition() const { return _userPosition; }  // among those in the list; 0: he isn't

  void Setup();
  void Show(bool isShown) { _inner->SetActive(isShown); }
  void ShowLoading(bool isLoading);
  void ShowFailure(bool hasFailed) { _loadFailMessage->SetActive(hasFailed); }
  // The player's row tells of his best score, even when the board doesn't have it yet.
  void Populate(const Platforms::Leaderboard::Entries& entries, uint32_t bestScore);
  void PostPopulate();  // once the rows have their sizes

  void ScrollToUser();
  void ScrollToTop();

 private:
  void OnScrolled(float value);
  bool FindWhetherUserIsSeen() const;

  LeaderboardType Type = LeaderboardType::Top;
  Engine::Ref<Engine::SceneObject> _entryTemplate, _inner, _entriesParent;
  Engine::Ref<UI::DiscreteKeyScroll> _keyScroll;
  Engine::Ref<Engine::SceneObject> _loadingPanel, _emptyListMessage, _loadFailMessage;

  std::vector<Engine::Ref<LeaderboardEntry>> _entries;  // rows in use, and behind them hidden ones
  Engine::Ref<LeaderboardEntry> _userRow;
  uint32_t _userPosition = 0;
  std::optional<float> _userPlace;  // within the list, from 0 to 1
  float _userScroll = 0;            // the scroll value that shows it
  bool _isUserSeen = false;         // the whole row
  ListPlace _place = ListPlace::OnTop;
  Engine::Subscription _scrolled;

  EDITOR(LeaderboardBody, Component, Type, _entryTemplate, _inner, _entriesParent, _keyScroll, _loadingPanel,
         _emptyListMessage, _loadFailMessage)
};

}  // namespace Screens
