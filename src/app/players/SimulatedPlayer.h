#pragma once
// Plays in place of somebody at the keys, about as well as people who have played for an evening: walks where there are
// few enemies and many pickups, steps aside when a blow or a shot is coming, and lets the game aim. It sees only what a
// player could see, but all of it, and needs a moment to react. Masters hardly need one, and think two seconds ahead.

#include "app/players/Buyer.h"
#include "data/CoreComponents.h"
#include "ecs/EntityContainers.h"

namespace App {

using Norvec::Entity;
using Norvec::World;

// What draws a player, at a distance of 1, and what it buys.
struct Temper {
  float caution = 1500;  // from enemies; fades with the square of the distance. The fear of blows follows it
  float greed = 25;      // to pickups; below 0 it keeps out of their reach
  float zeal = 15;       // to enemies: caution / zeal is the distance at which it fights them
  Taste taste = Taste::Plan;
  bool isMaster = false;

  // "careful"; "runner", who only flees; "gambler", who is careful and buys at random; "still", who never moves;
  // and three masters: "dancer", who does everything not to be hurt; "beekeeper", who buys nothing but helpers;
  // "hermit", who leaves pickups alone. An ArgumentError for others.
  static Temper Called(std::string_view name);
};

// The living enemies of the player.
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
    float start = 0;  // seconds until then; only masters know
  };
  // Something to fetch. The way there may lead round a corner.
  struct Goal {
    glm::vec2 next;
    float beyond;  // how far it is from there
    float worth;
  };
  // Who may run into the player, and what may hit it.
  struct Mover {
    glm::vec2 place;
    glm::vec2 velocity;
    float speed;  // of those who follow the player; 0 for what keeps its way
    float reach;  // at which they touch
    float harm;
  };

  void Steer();
  void Shop() const;
  void Look(Entity player);
  void LookForMarks(float body);
  void LookForShots(float body);
  void LookForGoals(Entity player);
  void LookForMovers(Entity player);
  glm::vec2 ChooseWay(glm::vec2 here) const;
  float Appeal(glm::vec2 place) const;
  float Fear(glm::vec2 place, float time = std::numeric_limits<float>::infinity()) const;
  // What masters do instead of ChooseWay.
  glm::vec2 PlanWay(glm::vec2 here);
  // How the next two seconds would be on that way.
  float Foresee(glm::vec2 place, glm::vec2 way);

  const Temper _temper;
  const Course _course;
  World* _game = nullptr;
  std::unique_ptr<Norvec::EntitySet> _players, _enemies, _shots, _marks, _fires, _pickups;
  std::vector<Danger> _dangers;  // of this thought, like the goals
  std::vector<Goal> _goals;
  std::vector<glm::vec2> _litter;         // pickups that it wants to leave alone
  std::vector<Mover> _movers, _imagined;  // here, and in the future that it thinks of
  float _speed = 0, _pickupReach = 0;
  Data::Components::LevelInfo _played;  // in the last run; without a name after it has gone on
  glm::vec2 _way{0};
  double _nextThought = 0;
  Norvec::Subscription _games, _frames;
};

}  // namespace App
