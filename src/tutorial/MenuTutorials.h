#pragma once
// What a player learns between his runs: that they unlock skills, and that he chooses which ones the shop offers.

#include "tutorial/ATutorial.h"

namespace Database {
struct Skill;
}
namespace Screens {
class CardPanels;
}

namespace Tutorials {

class RewardsTutorial final : public ATutorial {
 public:
  bool BelongsToRun() const override { return false; }

 protected:
  bool CanHappen(int step) override;

 private:
  enum Steps { Collecting = 1 };
  EDITOR(RewardsTutorial, ATutorial)
};

// Begins in the main menu and leads into the deck builder.
class DeckbuilderTutorial final : public ATutorial {
 public:
  bool BelongsToRun() const override { return false; }
  void OnCommand(Command command) override;
  void Update() override;

 protected:
  void StartStep(int step) override;
  bool CanHappen(int step) override;

 private:
  enum Steps { Opening = 1, Adding = 3, Added = 4 };
  Screens::CardPanels& GetCards() const;
  void PointAt(int index);  // of the cards that the step is about

  const Database::Skill* _free = nullptr;  // that could be added
  int _addedAt = -1;                       // the place in the deck; below 0: nothing was added
  Engine::Subscription _added;
  EDITOR(DeckbuilderTutorial, ATutorial)
};

}  // namespace Tutorials
