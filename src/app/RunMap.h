#pragma once
// The map that a run is played on, as it lies in the scene: centred on the ground's (0, 0), in the tile editor's units.

#include "ecs/World.h"
#include "engine/scene/TileMap.h"

namespace App {

class RunMap {
 public:
  RunMap(const std::string& name, const Engine::SceneObject& original);
  ~RunMap();  // takes it away
  RunMap(const RunMap&) = delete;
  RunMap& operator=(const RunMap&) = delete;

  Engine::SceneObject& GetObject() const { return *_object; }
  // Where the player starts: a marker among the map's "misc" objects.
  glm::vec2 GetStart(const std::string& origin) const;
  // Makes what drops a pickup wherever the map says, and hides the marks.
  void CreatePickups(Norvec::World& world) const;
  void HidePickups() const;

 private:
  Engine::SceneObject* FindPickups() const { return _object->TryFind("Grid/pickups"); }

  Engine::Ref<Engine::SceneObject> _object;
  glm::vec2 _size;  // in pixels
};

}  // namespace App
