#pragma once
// Who waits at the end of a level; for the endless one, how far the player has come and where that places him.

#include "data/Persistence.h"
#include "database/Tables.h"
#include "ecs/World.h"
#include "engine/canvas/Text.h"
#include "ui/ImageClips.h"
#include "ui/kit/CButton.h"
#include "ui/kit/TooltipTrigger.h"

namespace Screens {

// The picture of the unit that has to be beaten to win the level. A placeholder stands for those without a picture, and
// a sign for the endless level.
const Engine::Sprite* portraitOfBoss(const Database::Level& level);

class MapChoiceBottomHeader final : public Engine::Component {
 public:
  void Setup(bool hasLeaderboard);
  void Render(const Database::Level& level, bool isUnlocked);

 private:
  // By place: gold, silver, bronze and all others.
  struct Wreath {
    const Engine::Sprite* sprite = nullptr;
    glm::vec4 colour{1};
  };

  void RenderBoss(const Database::Level& level, bool isUnlocked);
  void RenderStanding();

  UI::Ref<Engine::Text> _levelNumberText;
  UI::Ref<UI::SceneObject> _bossWrapper, _endlessWrapper, _positionWrapper, _noDataWrapper;
  UI::Ref<Engine::Image> _bossIconImg, _wreathImage;
  UI::Ref<UI::ImageClips> _bossFigure;
  UI::Ref<Engine::Text> _bossNameText, _currentRecordText, _positionText, _noDataText;
  UI::Ref<UI::CButton> _leaderboardButton;
  std::vector<Wreath> _wreaths;

  EDITOR(MapChoiceBottomHeader, Component, _levelNumberText, _bossWrapper, _endlessWrapper, _positionWrapper,
         _noDataWrapper, _bossIconImg, _wreathImage, _bossFigure, _bossNameText, _currentRecordText, _positionText,
         _noDataText, _leaderboardButton, _wreaths)
};

}  // namespace Screens
