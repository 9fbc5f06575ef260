#include "screens/Leaderboard/LeaderboardEntry.h"

#include "core/TextUtils.h"
#include "engine/draw/Sprite.h"
#include "ui/Numbers.h"

namespace Screens {

std::string LeaderboardEntry::Format(uint32_t value) {
  if (value > 9'999'999) return fmt::format("{}M", value / 1'000'000);
  return UI::grouped(static_cast<int>(value));
}

std::string LeaderboardEntry::FormatPosition(uint32_t value) {
  return (value >= 10'000'000 ? ">" : "") + Format(value);
}

void LeaderboardEntry::Set(std::shared_ptr<Entry> entry) {
  _entry = std::move(entry);
  _avatarSet = _entry->AvatarSet.Subscribe([this] { ShowAvatar(); });
  Refresh(_entry->GetPosition(), _entry->GetValue());
  ShowPosition(true);
  ShowAvatar();
}

void LeaderboardEntry::Refresh(uint32_t position, uint32_t value) {
  if (!_entry) return;
  _position->SetText(FormatPosition(position));
  _name->SetText(_entry->IsUser && _entry->Name.empty() ? Core::TextUtils::HandleKey("Platform.You") : _entry->Name);
  _score->SetText(Format(value));
  const Look& look = _looks.at(position < _looks.size() ? position : 0);
  _background->SetSprite(_entry->IsUser ? look.own : look.background);
  _medal->SetSprite(look.medal);
  for (const auto& text : {_position, _name, _score}) text->colour = look.colour;
}

// The first three have a medal in place of a number.
void LeaderboardEntry::ShowPosition(bool isKnown) {
  const bool hasMedal = isKnown && _medal->GetSprite();
  _medal->GetObject().SetActive(hasMedal);
  _position->GetObject().SetActive(isKnown && !hasMedal);
  _positionDots->SetActive(!isKnown);
}

void LeaderboardEntry::ShowAvatar() {
  const auto& picture = _entry->GetAvatar();
  if (picture) {
    _picture.texture = picture;
    _picture.size = {picture->GetWidth(), picture->GetHeight()};
    _avatar->SetSprite(&_picture);
  }
  _avatar->GetObject().SetActive(picture != nullptr);
  _avatarPlaceholder->GetObject().SetActive(!picture);
}

void LeaderboardEntry::Clear() {
  _entry.reset();
  _background->SetSprite(_looks.at(0).background);
  _avatarSet.Dispose();
  for (const auto& text : {_position, _name, _score}) text->SetText("");
  for (const auto& image : {_medal, _avatar, _avatarPlaceholder}) image->GetObject().SetActive(false);
  _positionDots->SetActive(false);
}

}  // namespace Screens
