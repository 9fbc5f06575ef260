#include "screens/MapChoice/MapChoiceScreen.h"

#include "database/Levels.h"
#include "input/devices/Actions.h"
#include "screens/CharacterChoice/CharacterChoiceScreen.h"
#include "screens/GameMenu/ConfirmScreen.h"
#include "ui/screens/UIScreenController.h"

namespace Screens {

using namespace Data::Messages;
using Database::Achievement;
using Database::IsEndless;
using Database::Level;
using Global::UI::InteractableBits;

void MapChoiceScreen::Setup() {
  NewGameScreen::Setup();
  Level::ForEachEntity([this](Level& level) {
    if (level.disabled()) return;
    const Record& record = Add(level.GetId(), IsEndless(level) ? "Endless" : level.name(), level.unlockCondition());
    record.tab->GetComponent<Lamp>().Setup(IsEndless(level) ? Global::Symbols::INFINITE : level.name());
    _levels.push_back(&level);
  });
  _bottomHeader->Setup(GetController().GetView(ScreenType::Leaderboard));
}

// --- Which one to play

bool MapChoiceScreen::IsCompleted(const Level& level) const {
  if (IsEndless(level)) return false;
  const Achievement* won = Achievement::GetEntity("level_" + level.name());
  return IsEarned(won ? won : Achievement::GetEntity("all_levels"));
}

bool MapChoiceScreen::HasMoreLevels() const {
  return std::ranges::any_of(_levels,
                             [this](const Level* level) { return !IsEndless(*level) && !IsCompleted(*level); });
}

size_t MapChoiceScreen::LightLamps() {
  size_t offered = _records.size() - 1;
  for (size_t i = 0; i < _records.size(); ++i) {
    auto& lamp = _records[i].tab->GetComponent<Lamp>();
    if (!IsUnlocked(_records[i])) {
      lamp.SetLocked();
    } else if (IsCompleted(*_levels[i])) {
      lamp.SetCompleted();
      ForgetNew(_records[i]);  // won without ever having been chosen here
    } else {
      lamp.SetNext();
      offered = i;
    }
  }
  return offered;
}

void MapChoiceScreen::OnAfterActivation() {
  _currentIndex = LightLamps();
  NewGameScreen::OnAfterActivation();
}

void MapChoiceScreen::Next() { Select(std::min(_currentIndex + 1, _records.size() - 1)); }
void MapChoiceScreen::Previous() { Select(_currentIndex - (_currentIndex > 0)); }

void MapChoiceScreen::Render() {
  NewGameScreen::Render();
  if (IsUnlocked(GetCurrent())) Publish(LevelOfferedMessage{_levels[_currentIndex]->name()});
  _bottomHeader->Render(*_levels[_currentIndex], IsUnlocked(GetCurrent()));
  _previousButton->SetInteractable(_currentIndex > 0, InteractableBits::Gameplay);
  _nextButton->SetInteractable(_currentIndex + 1 < _records.size(), InteractableBits::Gameplay);
}

// --- The ways on and back

Engine::Task<> MapChoiceScreen::AskAndStart() {
  const auto& quibs = dynamic_cast<CharacterChoiceScreen&>(*GetController().GetView(ScreenType::CharacterChoice));
  if (!IsUnlocked(GetCurrent()) || !quibs.IsChosenUnlocked()) co_return;
  const RestartMessage start{_levels[_currentIndex]->name(), quibs.ChosenQuib()};
  const Engine::Task<bool> answer = ConfirmScreen::AskToStartOver(GetController());
  if (!co_await answer) co_return;
  Publish(BackCommandMessage{ScreenType::None});
  Publish(start);
}

void MapChoiceScreen::Press(int32_t id) {
  if (id == Global::InputActionIds::Escape) closeButton->Press();
}

void MapChoiceScreen::Release(int32_t id) {
  if (id == Global::InputActionIds::Escape) closeButton->Release();
}

}  // namespace Screens
