#include "tutorial/MenuTutorials.h"

#include "core/LayoutExtensions.h"
#include "screens/DeckBuilder/CardPanels.h"
#include "ui/screens/UIScreenController.h"

namespace Tutorials {

// The new skills are there to be collected; that closes their screen.
bool RewardsTutorial::CanHappen(int step) {
  return step != Collecting || GetScreens().GetCurrentScreen() == ScreenType::RewardOverlay;
}

void DeckbuilderTutorial::OnCommand(Command command) {
  const bool isAwaited = command == Command::DeckBuilder && GetCurrentStep() == Opening;
  if (!isAwaited) ATutorial::OnCommand(command);
}

void DeckbuilderTutorial::StartStep(int step) {
  const auto pointAt = [&](int index) {
    for (auto* pointer : FindStep(step)->GetObject().GetComponentsInChildren<ATargetable>())
      if (!dynamic_cast<TutorialShadow*>(pointer)) pointer->SetChildIndex(index);
  };
  if (step == Adding) {
    const int free = FindFreeCard();
    pointAt(free);
    FindStep(step)->FocusOn(*GetCards()[static_cast<size_t>(free)]);
    using Added = Data::Messages::DeckbuilderSkillAddedMessage;
    _added = GetInputWorld().Subscribe<Added>([this](const Added& message) {
      _added.Dispose();
      _addedAt = message.inDeckIndex;
      NextStep();
    });
  }
  if (step == Added) pointAt(_addedAt);
}

bool DeckbuilderTutorial::CanHappen(int step) {
  switch (step) {
    case Opening:
      return GetScreens().GetCurrentScreen() == ScreenType::MainMenu;
    case Adding:
      return FindFreeCard() >= 0;
    case Added:
      return _addedAt >= 0;
    default:
      return true;
  }
}

std::vector<Engine::SceneObject*> DeckbuilderTutorial::GetCards() const {
  const Engine::SceneObject& screen = GetScreens().GetView(ScreenType::DeckBuilder)->GetObject();
  return Core::GetActiveChildren(screen.GetComponentInChildren<Screens::CardPanels>(true)->GetObject());
}

int DeckbuilderTutorial::FindFreeCard() const {
  const auto cards = GetCards();
  const auto found = std::ranges::find_if(cards, [](const Engine::SceneObject* child) {
    const auto* card = child->GetComponentInChildren<Screens::PanelSkillCard>();
    return card && card->GetState() == Screens::CardState::Free;
  });
  return found == cards.end() ? -1 : static_cast<int>(found - cards.begin());
}

}  // namespace Tutorials
