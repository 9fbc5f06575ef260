#pragma once
// What a run has unlocked: skills by the points it brought; levels, creatures and upgrades by achievements.

#include "core/ListMap.h"
#include "data/Persistence.h"
#include "database/Tables.h"
#include "engine/draw/Sprite.h"

namespace Screens {

struct News {
  Database::Skill* skill = nullptr;  // or else:
  const Engine::Sprite* picture = nullptr;
  std::string title, text;
};

// Tells levels, creatures and upgrades that open from those that were open before.
class Unlocks {
 public:
  void Remember(const Data::Components::Profile& profile);
  std::vector<News> Since(const Data::Components::Profile& profile) const;  // Remember

 private:
  Core::ListSet<Engine::RowId> _before;
};

// What has been unlocked and not yet been looked at.
struct Marks {
  bool toPlay = false, toBuy = false, toUse = false;
};
Marks findMarks(const Data::Components::Profile& profile);

}  // namespace Screens
