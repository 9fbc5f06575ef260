#pragma once
// Gives the walls of a map their height. The tiles of its layer "Grid/walls", which lies flat, are cut into blocks, and
// each block is put up as two sprites: a front that leans to the viewer, and a top at the front's upper edge. They are
// pictures only; what stops anybody are the map's obstacles.
//
// A block's picture shows, from below: 14 pixels of floor, 40 of front, the rest is the top.

#include <string>

namespace Engine {
class SceneObject;
}

namespace Managers {

struct WallManager {
  // Shows the walls of a map that has been put into its place. They are built once for all runs that follow each other
  // there.
  static void CreateWalls(const std::string& mapName, const Engine::SceneObject& map);
  static void HideWalls();
};

}  // namespace Managers
