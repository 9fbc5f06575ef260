#include "tutorial/MenuTutorials.h"

#include "core/LayoutExtensions.h"
#include "screens/DeckBuilder/DeckCards.h"
#include "ui/screens/UIScreenController.h"

namespace Tutorials {

// The new skills are there to be collected; that closes their screen.
bool RewardsTutorial::CanStillHappen() { return GetScreens().GetCurrentScreen() == ScreenType::RewardOverlay; }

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
    pointAt(FindFreeCard());
    using Added = Data::Messages::DeckbuilderSkillAddedMessage;
    _added = GetInputWorld().Subscribe<Added>([this](const Added& message) {
      _added.Dispose();
      _addedAt = message.inDeckIndex;
      NextStep();
    });
  }
  if (step == Added) pointAt(_addedAt);
}

bool DeckbuilderTutorial::CanStillHappen() {
  return GetCurrentStep() == Opening ? GetScreens().GetCurrentScreen() == ScreenType::MainMenu : FindFreeCard() >= 0;
}

int DeckbuilderTutorial::FindFreeCard() const {
  const auto* pointer = FindStep(Adding)->GetObject().GetComponentInChildren<TutorialArrow>(true);
  const Engine::SceneObject* cards = pointer->FindPanel();
  if (!cards) return -1;
  const auto children = Core::GetActiveChildren(*cards);
  const auto isFree = [](const Engine::SceneObject* child) {
    const auto* card = child->GetComponentInChildren<Screens::PanelSkillCard>();
    return card && card->GetState() == Screens::CardState::Free;
  };
  const auto found = std::ranges::find_if(children, isFree);
  return found == children.end() ? -1 : static_cast<int>(found - children.begin());
}

}  // namespace Tutorials
