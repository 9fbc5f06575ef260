#pragma once
// One player's row on the leaderboard: rank, picture, name and score. The best three have looks of their own.

#include "engine/canvas/Image.h"
#include "engine/canvas/Text.h"
#include "platform/Leaderboard.h"

namespace Screens {

class LeaderboardEntry final : public Engine::Component {
 public:
  using Entry = Platforms::Entry;

  void Set(std::shared_ptr<Entry> entry);
  // Other numbers than the board's own.
  void Refresh(uint32_t position, uint32_t value);
  void ShowPosition(bool isKnown);  // else dots in its place
  void Clear();

  static std::string Format(uint32_t value);  // "1.234.567", and millions as "12M"
  static std::string FormatPosition(uint32_t value);

 private:
  struct Look {
    const Engine::Sprite *background = nullptr, *own = nullptr;  // the player's own row has another one
    glm::vec4 colour{1};                                         // of the texts
    const Engine::Sprite* medal = nullptr;
  };

  void ShowAvatar();

  Engine::Ref<Engine::Text> _position, _name, _score;
  Engine::Ref<Engine::SceneObject> _positionDots;
  Engine::Ref<Engine::Image> _background, _medal, _avatar, _avatarPlaceholder;
  std::vector<Look> _looks;  // by position; the first is that of all the others

  std::shared_ptr<Entry> _entry;
  Engine::Sprite _picture;
  Engine::Subscription _avatarSet;

  EDITOR(LeaderboardEntry, Component, _position, _name, _score, _positionDots, _background, _medal, _avatar,
         _avatarPlaceholder, _looks)
};

}  // namespace Screens
