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
  const bool isTooEarly = command == Command::Escape && IsLocked();  // it was meant for the way to the menu
  if (!isAwaited && !isTooEarly) ATutorial::OnCommand(command);
}

void DeckbuilderTutorial::StartStep(int step) {
  if (step == Adding) {
    _free = GetCards().FindFree();
    FindStep(step)->FocusOn(GetCards().Show(*_free).GetObject());
    using Added = Data::Messages::DeckbuilderSkillAddedMessage;
    _added = GetInputWorld().Subscribe<Added>([this](const Added& message) {
      _added.Dispose();
      _addedAt = message.inDeckIndex;
      NextStep();
    });
  }
  if (step == Added) PointAt(_addedAt);
}

// The list may be scrolled meanwhile: its cards then show other skills.
void DeckbuilderTutorial::Update() {
  ATutorial::Update();
  if (GetCurrentStep() != Adding) return;
  const auto cards = Core::GetActiveChildren(GetCards().GetObject());
  const auto isFree = [this](const Engine::SceneObject* card) {
    return card->GetComponent<Screens::PanelSkillCard>().GetSkill() == _free;
  };
  PointAt(static_cast<int>(std::ranges::find_if(cards, isFree) - cards.begin()));
}

void DeckbuilderTutorial::PointAt(int index) {
  for (auto* pointer : FindStep(GetCurrentStep())->GetObject().GetComponentsInChildren<ATargetable>())
    if (!dynamic_cast<TutorialShadow*>(pointer)) pointer->SetChildIndex(index);
}

bool DeckbuilderTutorial::CanHappen(int step) {
  switch (step) {
    case Opening:
      return GetScreens().GetCurrentScreen() == ScreenType::MainMenu;
    case Adding:
      return GetCards().FindFree();
    case Added:
      return _addedAt >= 0;
    default:
      return true;
  }
}

Screens::CardPanels& DeckbuilderTutorial::GetCards() const {
  const Engine::SceneObject& screen = GetScreens().GetView(ScreenType::DeckBuilder)->GetObject();
  return *Engine::Ref(screen.GetComponentInChildren<Screens::CardPanels>(true));
}

}  // namespace Tutorials
