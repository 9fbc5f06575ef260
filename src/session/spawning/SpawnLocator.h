#pragma once
// Where the units of a rule set appear. Its rules form a chain: each works on the places that the ones before it found.
// Where chance had a part in places that are blocked, they are rolled again, up to three times; what stays blocked is
// replaced by copies of free places.

#include <functional>

#include "core/RND.h"
#include "core/SparseRange.h"
#include "data/Spawning.h"
#include "ecs/EntityContainers.h"

namespace Systems::Spawning {

using Data::Components::ILocatorRule;

class SpawnLocator {
 public:
  struct Places {
    std::vector<glm::vec2> positions;  // empty: nothing was found
    bool isRelative = true;            // to the player
    bool areAllBlocked = false;        // somebody must move them
  };
  using Rules = std::span<const std::shared_ptr<ILocatorRule>>;
  using IsFree = std::function<bool(glm::vec2 position, bool isRelative)>;

  explicit SpawnLocator(Core::RND& rnd);

  Places Locate(Rules rules, int count, const IsFree& isFree);

 private:
  // Lets the rules from `first` to before `last` work on the places.
  void Run(Rules rules, size_t first, size_t last, int count, Places& places);
  // Puts whoever is still without a free place beside somebody who has one.
  void ShareFreePlaces(const Core::SparseRange& range, Places& places);
  void Apply(const ILocatorRule& rule, size_t count, Places& places);
  void Scatter(const Data::Components::RandomRadiusRule& rule, size_t count, Places& places);
  void Surround(const Data::Components::CircleRule& rule, size_t count, Places& places);
  void LineUp(const Data::Components::WallRule& rule, size_t count, Places& places);
  void PutAtPoint(const Data::Components::SpawnPointRule& rule, size_t count, Places& places);
  void PutAtMapPoints(const Data::Components::MapSpawnPointRule& rule, size_t count, Places& places);
  glm::vec2 PickMapPoint(Data::Components::MapSpawnPointAlgorithm algorithm);

  Core::RND& _rnd;
  // The map's spawn points outside the view; the first set holds the one nearest to it.
  Norvec::EntitySet *_nearestPoint = nullptr, *_hiddenPoints = nullptr;
};

}  // namespace Systems::Spawning
