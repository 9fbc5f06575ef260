#pragma once
// What a player learns between his runs: that they unlock skills, and that he chooses which ones the shop offers.

#include "tutorial/ATutorial.h"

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

 protected:
  void StartStep(int step) override;
  bool CanHappen(int step) override;

 private:
  enum Steps { Opening = 1, Adding = 3, Added = 4 };
  std::vector<Engine::SceneObject*> GetCards() const;  // that are in sight
  int FindFreeCard() const;                            // among them; below 0: there is none

  int _addedAt = -1;  // the place in the deck; below 0: nothing was added
  Engine::Subscription _added;
  EDITOR(DeckbuilderTutorial, ATutorial)
};

}  // namespace Tutorials
