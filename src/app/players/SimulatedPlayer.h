#pragma once
// Plays in place of somebody at the keys, about as well as people who have played for an evening: walks where there are
// few enemies and many pickups, steps aside when a blow or a shot is coming, and lets the game aim. It sees only what a
// player could see, but all of it, and needs a moment to react. Masters hardly need one, and also see who will run into
// them.

#include "app/players/Buyer.h"
#include "data/CoreComponents.h"
#include "ecs/EntityContainers.h"

namespace App {

using Norvec::Entity;
using Norvec::World;

// What draws a player, at a distance of 1, and what it buys.
struct Temper {
  float caution = 1500;  // from enemies; fades with the square of the distance. The fear of blows follows it
  float greed = 25;      // to pickups
  float zeal = 15;       // to enemies: caution / zeal is the distance at which it fights them
  Taste taste = Taste::Plan;
  bool isMaster = false;

  // "careful"; "runner", who only flees; "gambler", who is careful and buys at random; "still", who never moves;
  // and three masters: "dancer", who does everything not to be hurt; "beekeeper", who buys nothing but helpers;
  // "hermit", who leaves pickups alone. An ArgumentError for others.
  static Temper Called(std::string_view name);
};

// Whom a player fights, as long as they live.
std::unique_ptr<Norvec::EntitySet> enemiesIn(World& game);

// What a simulated player does after a run.
enum class Course {
  Again,   // the same level, with the profile as it is
  Onwards  // buys upgrades, makes a deck of what is new, and goes to the latest level
};

class SimulatedPlayer {
 public:
  // Plays from now on.
  SimulatedPlayer(const Temper& temper, Course course);

 private:
  void Begin(World* game);
  void BeginNext();
  // Ground where it will hurt in a moment: a circle, or the way of something that flies or charges.
  struct Danger {
    glm::vec2 from, to;
    float reach;  // to each side
    float weight;
  };
  // Something to fetch. The way there may lead round a corner.
  struct Goal {
    glm::vec2 next;
    float beyond;  // how far it is from there
    float worth;
  };
  // Who may run into the player.
  struct Chaser {
    glm::vec2 place;
    float speed;
    float reach;  // at which they touch
  };

  void Steer();
  void Shop() const;
  void Look(Entity player);
  void LookForMarks(float body);
  void LookForShots(float body);
  void LookForGoals(Entity player);
  void LookForChasers(Entity player);
  glm::vec2 ChooseWay(glm::vec2 here) const;
  float Appeal(glm::vec2 place) const;
  float Fear(glm::vec2 place) const;
  float FearOfChasers(glm::vec2 here, glm::vec2 way) const;

  const Temper _temper;
  const Course _course;
  World* _game = nullptr;
  std::unique_ptr<Norvec::EntitySet> _players, _enemies, _shots, _marks, _fires, _pickups;
  std::vector<Danger> _dangers;  // of this thought, like the goals
  std::vector<Goal> _goals;
  std::vector<Chaser> _chasers;
  float _speed = 0;
  Data::Components::LevelInfo _played;  // in the last run; without a name after it has gone on
  glm::vec2 _way{0};
  double _nextThought = 0;
  Norvec::Subscription _games, _frames;
};

}  // namespace App
