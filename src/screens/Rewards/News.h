#pragma once
// What has been unlocked: skills by the points that runs bring; levels, creatures and upgrades by achievements.

#include "core/ListMap.h"
#include "data/Persistence.h"
#include "database/Tables.h"
#include "engine/draw/Sprite.h"

namespace Screens {

struct News {
  Engine::RowId id;
  Database::Skill* skill = nullptr;  // or else:
  const Engine::Sprite* picture = nullptr;
  std::string title, text;
};

// Everything is announced once, however long that takes, and whatever becomes of a run or of the program; but no level,
// creature or upgrade that the player has found by himself meanwhile.
std::vector<News> findNews();  // what hasn't been; skills come last
void noteAnnounced(std::span<const News> news);
void knowEverything();  // as does who starts over

// What has been unlocked and not yet been looked at.
struct Marks {
  bool toPlay = false, toBuy = false, toUse = false;
};
Marks findMarks(const Data::Components::Profile& profile);

}  // namespace Screens
