#pragma once
// What a player learns between his runs: that they unlock skills, and that he chooses which ones the shop offers.

#include "tutorial/ATutorial.h"

namespace Tutorials {

class RewardsTutorial final : public ATutorial {
 public:
  bool BelongsToRun() const override { return false; }

 protected:
  bool CanStillHappen() override;
  EDITOR(RewardsTutorial, ATutorial)
};

// Begins in the main menu and leads into the deck builder.
class DeckbuilderTutorial final : public ATutorial {
 public:
  bool BelongsToRun() const override { return false; }
  void OnCommand(Command command) override;

 protected:
  void StartStep(int step) override;
  bool CanStillHappen() override;

 private:
  enum Steps { Opening = 1, Adding = 3, Added = 4 };
  int FindFreeCard() const;  // among those in sight; below 0: there is none

  int _addedAt = 0;
  Engine::Subscription _added;
  EDITOR(DeckbuilderTutorial, ATutorial)
};

}  // namespace Tutorials
