#pragma once
// Where every run ends. What it has brought is booked at once, before anything is shown. Then the enemies are counted,
// the creature moves along the track, and new skills are presented. Opened from the main menu it only shows how things
// stand.

#include "engine/canvas/Palette.h"
#include "save/RunResult.h"
#include "screens/Results/KilledEnemies.h"
#include "screens/Rewards/News.h"
#include "screens/Rewards/Rewards.h"
#include "ui/kit/LocalizedText.h"
#include "ui/screens/UIScreen.h"

namespace Screens {

using Global::UI::Command;
using Global::UI::ScreenType;

class RewardsScreen final : public UI::BaseDisablableScreen {
 public:
  // Unlocked, and not yet presented. Whoever does presents the first ones.
  const std::vector<News>& GetNews() const { return _news; }
  void Announced(size_t count);

  void NextLevel();
  void SkipAnimation();  // the counting of enemies and points, but not that of the coins
  bool CanExecute(Command command) override;

 protected:
  void Setup() override;
  void OnAfterActivation() override;
  void OnBeforeDeactivation() override;

 private:
  Data::Components::Profile& GetProfile() const;
  void OnNewGameWorld(Norvec::World* game);
  void End(Norvec::World& game, bool isWon);
  bool HasNextLevel() const;
  void ShowHeading(bool isNews) const;
  void ShowStanding() const;
  void MarkLesson() const;
  void ShowCoins(int ofRun, int all) const;
  void Play();
  void Finish();
  void EnableButtons(bool canBeUsed);

  bool OnLeftDown(InputRouting::InputState& state) override;

  Ref<KilledEnemies> killedEnemies;
  Ref<Rewards> rewards;
  Ref<UI::LocalizedText> btnText, localizedHeading;
  Ref<Engine::PaletteColour> headingColour;
  Ref<Engine::Text> dnaCounter, dnaTotalCounter;
  Ref<Engine::Text> _standing;    // of the endless mode
  Ref<SceneObject> _run, _noRun;  // what is told of the last run, and what stands there before the first one
  Ref<SceneObject> _lessonWaits;  // a mark on the way to the main menu
  Ref<InputRouting::SkippableEcsInputRouter> _inputRouter;

  std::optional<Save::RunResult> _result;  // of the last run
  std::vector<News> _news;
  bool _isNews = false;  // the result has not been shown yet
  Tween _seq;
  float _countingDuration = 0;  // how much of it counts enemies and points
  Norvec::Subscription _games, _gameEnded, _profileChanged, _progressErased;

  EDITOR(RewardsScreen, BaseDisablableScreen, killedEnemies, rewards, btnText, localizedHeading, headingColour,
         dnaCounter, dnaTotalCounter, _standing, _run, _noRun, _lessonWaits, _inputRouter)
  BINDABLE(RewardsScreen, BaseDisablableScreen, NextLevel, SkipAnimation)
};

}  // namespace Screens
