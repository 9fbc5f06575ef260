#include "screens/Leaderboard/LeaderboardBody.h"

namespace Screens {

constexpr float SAME = 1e-5f;  // two scroll values

void LeaderboardBody::Setup() {
  _keyScroll->Setup();
  _scrolled = _keyScroll->ScrollValueChanged.Subscribe([this](float value) { OnScrolled(value); });
}

void LeaderboardBody::ShowLoading(bool isLoading) {
  _loadingPanel->SetActive(isLoading);
  if (isLoading) _emptyListMessage->SetActive(false);
}

void LeaderboardBody::Populate(const Platforms::Leaderboard::Entries& entries, uint32_t bestScore) {
  while (_entries.size() < entries.size())
    _entries.push_back(&Instantiate(*_entryTemplate, _entriesParent.Get()).GetComponent<LeaderboardEntry>());
  _userPlace.reset();
  _userPosition = 0;
  _userRow = nullptr;
  for (size_t i = 0; i < _entries.size(); ++i) {
    LeaderboardEntry& row = *_entries[i];
    row.GetObject().SetActive(i < entries.size());
    if (i >= entries.size()) continue;
    const auto& entry = entries[i];
    row.Set(entry);
    if (!entry->IsUser) continue;
    _userRow = &row;
    _userPosition = entry->GetPosition();
    if (entry->GetPosition() != 0)
      _userPlace = entries.size() > 1 ? static_cast<float>(i) / static_cast<float>(entries.size() - 1) : 0;
    if (entry->GetValue() == bestScore) continue;
    row.Refresh(entry->GetPosition(), bestScore);
    row.ShowPosition(false);
  }
  _emptyListMessage->SetActive(entries.empty());
}

void LeaderboardBody::PostPopulate() {
  _keyScroll->CalculateSizes();
  _userScroll = _userPlace ? _keyScroll->GetClampedNormalizedValue(*_userPlace) : 0;
  OnScrolled(_keyScroll->GetScrollValue());
  Type == LeaderboardType::AroundUser ? ScrollToUser() : ScrollToTop();
}

void LeaderboardBody::ScrollToUser() {
  if (_userPlace) _keyScroll->ScrollTo(*_userPlace, !_isUserSeen);
}

void LeaderboardBody::ScrollToTop() {
  if (_keyScroll->GetScrollValue() > 0) _keyScroll->ScrollTo(0, true);
}

void LeaderboardBody::OnScrolled(float value) {
  ListPlace place = value < _userScroll ? ListPlace::AboveUser : ListPlace::BelowUser;
  if (std::abs(value - _userScroll) < SAME) place = ListPlace::OnUser;
  if (!HasUser()) place = ListPlace::BelowTop;
  if (std::abs(value) < SAME) place = ListPlace::OnTop;
  const bool isSeen = FindWhetherUserIsSeen(), isNews = place != _place || isSeen != _isUserSeen;
  _place = place;
  _isUserSeen = isSeen;
  if (isNews) Scrolled();
}

bool LeaderboardBody::FindWhetherUserIsSeen() const {
  if (!_userRow) return false;
  const auto row = Engine::Rect::Of(&_userRow->GetObject())->GetCorners(),
             view = Engine::Rect::Of(_inner.Get())->GetCorners();
  return row[0].y > view[0].y - 1 && row[1].y < view[1].y + 1;
}

}  // namespace Screens
