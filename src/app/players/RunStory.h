#pragma once
// Watches runs and tells how each went, for whoever balances the game: who hurt the player, what each card did, and
// whether there was too little or too much to fight.

#include "data/Persistence.h"
#include "ecs/EntityContainers.h"

namespace App {

struct RunStory {
  struct Card {
    std::string name;
    int level = 1;
    float since = 0;  // seconds of the run
    float harm = 0;   // to enemies, by itself or by what it made
  };
  // Means and sums of up to 60 seconds.
  struct Minute {
    int seconds = 0;
    float inSight = 0;      // enemies
    int idle = 0;           // seconds without any
    int hopeless = 0;       // seconds with so many that they would take too long to beat
    float harm = 0;         // to enemies
    float leastHealth = 1;  // of the player, as a share
  };

  // Whom the player has to beat: several of one name count as one, and each life of the last one for itself.
  struct Boss {
    std::string name;
    float since, until;  // seconds of the run
  };

  std::string level;
  bool hasEnded = false, hasWon = false;
  float seconds = 0, lastBossAt = 0;
  int playerLevel = 1, kills = 0, coins = 0;
  bool isUntouched = true, isEmptyHanded = true, isOnlySummons = true;  // no harm, no pickup, no other cards
  std::vector<Card> cards;  // all that the player held at some time, secret skills that struck, and "" for the rest
  std::vector<std::pair<std::string, float>> wounds;  // by whom, and how much; the last one first
  std::vector<Boss> bosses;
  std::vector<Minute> minutes;
  // The profile afterwards; upgrades count with their levels.
  int allCoins = 0, points = 0, unlockedCards = 0, upgrades = 0;

  std::string ToText() const;  // a line for people
  std::string ToJson() const;  // all of it, in a line
};

// Tells each run when it ends, and the last one also when the program does first.
class Storyteller {
 public:
  explicit Storyteller(std::function<void(const RunStory&)> onEnd);

 private:
  void Begin(Norvec::World* game);
  void End(bool hasWon);
  void Tell();
  void HearOf(Norvec::Entity blow);
  void LookAround();
  void LookAtCards();
  void LookAtBoss(Norvec::Entity boss, float time);
  RunStory::Card& CardOf(Norvec::Entity cause);
  RunStory::Card& CardCalled(const std::string& name);

  const std::function<void(const RunStory&)> _onEnd;
  Norvec::World* _game = nullptr;
  std::unique_ptr<Norvec::EntitySet> _players, _enemies, _blows;
  RunStory _story;
  float _harm = 0;      // of this second
  float _strength = 0;  // harm a second, of late
  std::vector<Norvec::Subscription> _news;
  Norvec::Subscription _games, _frames, _quitting;
};

}  // namespace App
