#pragma once
// Plays in place of somebody at the keys: walks where there are few enemies and many pickups, and lets the game aim.
// It sees only what a player could see, but all of it.

#include "database/Tables.h"
#include "ecs/EntityContainers.h"

namespace App {

using Norvec::Entity;
using Norvec::World;

// How a run went.
struct RunStory {
  std::string level;
  bool hasWon = false;
  float seconds = 0;
  int playerLevel = 1, kills = 0;
  std::string cards;                                  // in their order
  std::vector<std::pair<std::string, float>> wounds;  // by whom, and how much; the last one first

  std::string ToText() const;
};

// What draws a player, at a distance of 1.
struct Temper {
  float caution = 1500;  // from enemies; it fades with the square of the distance
  float greed = 25;      // to pickups

  // "careful", or "still" for one that never moves. An ArgumentError for others.
  static Temper Called(std::string_view name);
};

class SimulatedPlayer {
 public:
  // From now on, and in the runs that follow. `onEnd` hears how each went.
  SimulatedPlayer(const Temper& temper, std::function<void(const RunStory&)> onEnd);

 private:
  void Begin(World* game);
  void End(bool hasWon);
  void BeginNext();
  void Steer();
  void Shop() const;
  glm::vec2 ChooseWay(Entity player) const;
  float Appeal(glm::vec2 place) const;

  const Temper _temper;
  const std::function<void(const RunStory&)> _onEnd;
  World* _game = nullptr;
  std::unique_ptr<Norvec::EntitySet> _players, _enemies, _shots, _pickups, _wounds;
  RunStory _story;
  bool _isOver = false;
  glm::vec2 _way{0};
  double _nextThought = 0;
  std::vector<Norvec::Subscription> _news;
  Norvec::Subscription _games, _frames;
};

}  // namespace App
