#include "screens/Leaderboard/LeaderboardScreen.h"

#include "platform/Services.h"
#include "ui/kit/CButton.h"
#include "ui/screens/UIScreenController.h"

namespace Screens {

using Data::Messages::CommandMessage;
using Global::UI::InteractableBits;
using UI::Command;

void LeaderboardScreen::Setup() {
  for (const auto& body : _bodies) {
    body->Setup();
    _scrolled.push_back(body->Scrolled.Subscribe([this] { FollowScroll(); }));
  }
}

void LeaderboardScreen::OnAfterActivation() {
  UIScreen::OnAfterActivation();
  _hasUserEntry = false;
  _userEntry->GetObject().SetActive(false);
  _buttons->SetActive(false);
  _lastGlobalLoaded = LeaderboardType::Top;
  Open();
}

Engine::Task<> LeaderboardScreen::Open() {
  const Engine::Task<bool> asking = GetNetwork().UserCanUseOnlineFeatures();
  if (!GetNetwork().HasConnection() || !co_await asking) {
    co_await Engine::Wait::frame();                              // it is still opening
    if (GetController().GetCurrentScreen() == identity) Back();  // the player may have left it meanwhile
    co_return;
  }
  Show(LeaderboardType::Top);
  RefreshUserEntry();
}

// Every opening of a list loads it again.
void LeaderboardScreen::Show(LeaderboardType type) {
  _current = type;
  if (type != LeaderboardType::Friends) _lastGlobalLoaded = type;
  for (const auto& body : _bodies) body->Show(body->GetType() == type);
  Refresh(type);
}

void LeaderboardScreen::GlobalTabEnabled(bool isOn) {
  if (isOn) Show(_lastGlobalLoaded);
}

void LeaderboardScreen::FriendsTabEnabled(bool isOn) {
  if (isOn) Show(LeaderboardType::Friends);
}

Engine::Task<> LeaderboardScreen::Refresh(LeaderboardType type) {
  LeaderboardBody& body = GetBody(type);
  const bool isReachable = GetNetwork().HasConnection();
  body.ShowFailure(!isReachable);
  if (!isReachable) co_return;
  _buttons->SetActive(false);
  body.ShowLoading(true);
  const Engine::Task<Entries> loading = GetLeaderboard().GetEntriesAsync(type);
  const Entries entries = co_await loading;
  body.ShowLoading(false);
  _buttons->SetActive(GetNetwork().HasConnection());
  body.Populate(entries, static_cast<uint32_t>(GetProfile().survivalPoints));
  co_await Engine::Wait::endOfFrame();
  body.PostPopulate();
  FollowScroll();
}

Engine::Task<> LeaderboardScreen::RefreshUserEntry() {
  const auto loading = GetLeaderboard().GetUserEntryAsync();
  const auto entry = co_await loading;
  if (!entry) co_return;
  auto& profile = GetProfile();
  const auto position = static_cast<int32_t>(entry->GetPosition());
  _userEntry->Set(entry);
  _hasUserEntry = true;
  _isBestRanked = entry->GetValue() == static_cast<uint32_t>(profile.survivalPoints);
  if (_isBestRanked && position != profile.survivalPosition) {
    profile.survivalPosition = position;
    _rootWorld->NotifyChanged<Data::Components::Profile>();
  }
  FollowScroll();
}

// Among his friends he has another place than among all.
void LeaderboardScreen::ShowUserEntry() {
  const LeaderboardBody& body = GetBody(_current);
  const Data::Components::Profile& profile = GetProfile();
  const bool isAmongFriends = _current == LeaderboardType::Friends && body.HasUser();
  _userEntry->Refresh(isAmongFriends ? body.GetUserPosition() : static_cast<uint32_t>(profile.survivalPosition),
                      static_cast<uint32_t>(profile.survivalPoints));
  _userEntry->ShowPosition(_isBestRanked);
  _userEntry->GetObject().SetActive(_hasUserEntry && !body.IsUserSeen());
}

void LeaderboardScreen::FollowScroll() {
  ShowUserEntry();
  const LeaderboardBody& body = GetBody(_current);
  const ListPlace place = body.GetPlace();
  const bool leadsToOthers = _current == LeaderboardType::Top && IsUserBeyondTop();
  const bool canGoDown = place == ListPlace::AboveUser || (place == ListPlace::OnTop && body.HasUser()) ||
                         (!body.HasUser() && leadsToOthers);
  _upButton->SetInteractable(place != ListPlace::OnTop || _current == LeaderboardType::AroundUser,
                             InteractableBits::UI);
  _downButton->SetInteractable(canGoDown, InteractableBits::UI);
}

void LeaderboardScreen::GoToTopEntry() {
  if (_current == LeaderboardType::AroundUser) return Show(LeaderboardType::Top);
  GetBody(_current).ScrollToTop();
}

void LeaderboardScreen::GoToUserEntry() {
  if (_current == LeaderboardType::Top && IsUserBeyondTop()) return Show(LeaderboardType::AroundUser);
  GetBody(_current).ScrollToUser();
}

void LeaderboardScreen::PressUp() {
  GetBody(_current).GetPlace() == ListPlace::BelowUser ? GoToUserEntry() : GoToTopEntry();
}

void LeaderboardScreen::PressDown() {
  if (GetBody(_current).GetPlace() != ListPlace::BelowUser) GoToUserEntry();
}

LeaderboardBody& LeaderboardScreen::GetBody(LeaderboardType type) const {
  return **std::ranges::find(_bodies, type, [](const auto& body) { return body->GetType(); });
}
Data::Components::Profile& LeaderboardScreen::GetProfile() const {
  return _rootWorld->Get<Data::Components::Profile>();
}
Platforms::Leaderboard& LeaderboardScreen::GetLeaderboard() const { return _rootWorld->Get<Platforms::Leaderboard>(); }
Platforms::INetworkManager& LeaderboardScreen::GetNetwork() const {
  return _rootWorld->Get<Platforms::INetworkManager>();
}
bool LeaderboardScreen::IsUserBeyondTop() const {
  return GetProfile().survivalPosition > GetLeaderboard().GetMaxEntries();
}

}  // namespace Screens
