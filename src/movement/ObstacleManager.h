#pragma once
// What stands in the way on the loaded map. See MovementContracts.h.
//
// A map needs: a TileMap on its root; flat colliders (Collider2D) anywhere below it that are an Obstacle or stand below
// one; and a frame that keeps everybody inside, drawn as an object of type "Border". The map's properties "borderWidth"
// and "borderHeight" (ground units, a tile by default) narrow the part where things may appear. An obstacle stops
// everybody unless it, or something above it, is an Obstacle for some kinds of units only or has the property
// "flyable", which lets flying ones pass. Places with a SpawnPoint become entities of the root world.

#include "data/Messages.h"
#include "data/MovementContracts.h"
#include "ecs/EntityContainers.h"
#include "engine/shape/Ways.h"

namespace Engine {
class TileMap;
}

namespace Systems {

class ObstacleManager final : public Data::IObstacleManager {
 public:
  explicit ObstacleManager(Norvec::World& root);

  // Without one among its obstacles, such as a border, a map can't be loaded.
  static bool HasPolygon(const Engine::SceneObject& map);

  using IObstacleManager::CheckPosition;
  bool CheckPosition(glm::vec2 position, uint32_t filter) const override;
  bool CheckLine(glm::vec2 start, glm::vec2 end, uint32_t filter, glm::vec2& intersection) const override;
  glm::vec2 FindWay(glm::vec2 start, glm::vec2 end, uint32_t filter, float radius) const override;
  glm::vec2 CorrectPosition(glm::vec2 rootPosition, glm::vec2 position, uint32_t filter, bool useBackupPoints) override;

  bool AddAgent(Data::Entity entity, float yScale) override;
  bool RemoveAgent(Data::Entity entity) override;
  bool CheckAgent(const Data::Components::CollisionalAgent& agent, glm::vec2& correction) const override;
  void MoveAgent(Data::Components::CollisionalAgent& agent, glm::vec2 movement) const override {
    agent.centre += movement;
  }
  glm::vec2 GetAgentPosition(const Data::Components::CollisionalAgent& agent) const override;

 private:
  void OnMapLoaded(const Data::Messages::LoadedMessage& message);
  void OnMapDestroyed();
  void SetBounds(const Engine::TileMap& map);
  void ReadObstacles(const Engine::SceneObject& map);
  void AddSpawnPoints(const Engine::SceneObject& map);

  const Engine::Area* FindArea(uint32_t filter) const;  // none when nothing stands in the way of those
  bool IsInBounds(glm::vec2 position) const;
  glm::vec2 FindFreePlace(glm::vec2 position, const Engine::Area& area) const;

  Norvec::World& _root;
  Norvec::EntitySet& _nearSpawnPoints;  // those that the view's border is closest to
  Engine::Subscription _mapLoaded, _mapDestroying;

  bool _hasMap = false;
  glm::vec2 _centre{0}, _halfSize{0};  // of the part where things may appear
  Engine::Area _ground, _flying;       // what stops those who walk, and those who fly
  Engine::Ways _groundWays, _flyingWays;
};

}  // namespace Systems
