#pragma once
// The maps as the tile editor has drawn them. The next one is read while the player still chooses it, so that the run
// begins at once. Only two are ever in memory, the next one and the one that was played last: most runs follow another
// on the same map.

#include "engine/loop/Task.h"
#include "engine/scene/Template.h"

namespace App {

class MapOriginals final : public Engine::Mortal {
 public:
  // Reads a map beside the game. Of several asked for meanwhile, only the last one is read.
  void Prepare(const std::string& name);
  // For a run that begins there now.
  const Engine::SceneObject& Play(const std::string& name);

 private:
  using Map = std::shared_ptr<const Engine::Template>;
  Engine::Task<> ReadNext();

  std::string _wanted, _read;  // the addresses of the next one, and of the one that is being read
  Map _next, _played;
};

}  // namespace App
