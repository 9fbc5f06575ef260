#pragma once
// Leads enemies round those who already stand around the player, instead of letting them push from behind. A small grid
// of costs that goes with the player: cells where somebody stands still are dear, and the cheapest way from every cell
// to the centre is found by a job between two fixed steps.
//
// Each step: Wait, SetCenter, Occupy for everybody, PluckHoles; in the last one before the ways are read, Compute in
// its place. Wait before reading, too.

#include <array>
#include <bitset>

#include "data/Movement.h"
#include "engine/loop/Jobs.h"

namespace Systems {

class FlowField {
 public:
  using Holder = std::shared_ptr<FlowField>;

  static constexpr int MAX = 10;             // cells in each direction from the centre
  static constexpr int WIDTH = 2 * MAX + 1;  // cells
  static constexpr float CELLSIZE = 4;       // ground units
  static constexpr float OCCUPIED_COST = 100;

  FlowField() = default;
  ~FlowField() { Wait(); }
  FlowField(const FlowField&) = delete;
  FlowField& operator=(const FlowField&) = delete;

  void SetCenter(glm::vec2 center) { _center = center; }  // where the player is
  // Marks the cells that the unit covers, unless it moves or is the player.
  void Occupy(Norvec::Entity unit, const Data::Components::Position& position);
  void Occupy(glm::vec2 position, float radius);
  void Reset();  // nobody stands anywhere

  void PluckHoles();  // fills cells that are too narrow to stand in
  void Compute();     // also finds the ways
  void Wait() { std::exchange(_job, {}).Complete(); }

  // The direction to take at a place: the desired one, unless somebody stands in the way to the centre.
  glm::vec2 GetVelocity(glm::vec2 desired, glm::vec2 position) const;

 private:
  struct Node {
    float cost = 1;       // of crossing the cell
    float costSoFar = 0;  // of the cheapest way to the centre
    glm::ivec2 next{0};   // the cell to go to from here
  };

  static glm::ivec2 CellOf(glm::vec2 fromCenter) { return glm::ivec2(fromCenter / CELLSIZE); }
  static bool IsCellValid(glm::ivec2 cell) { return std::abs(cell.x) <= MAX && std::abs(cell.y) <= MAX; }
  static int IndexOf(glm::ivec2 cell) { return (cell.y + MAX) * WIDTH + cell.x + MAX; }
  Node& GetNode(glm::ivec2 cell) { return _nodes[IndexOf(cell)]; }
  const Node& GetNode(glm::ivec2 cell) const { return _nodes[IndexOf(cell)]; }

  void FindWays();

  std::array<Node, WIDTH * WIDTH> _nodes;
  bool _isOccupied = false;
  glm::vec2 _center{0};
  Engine::JobHandle _job;
};

}  // namespace Systems
