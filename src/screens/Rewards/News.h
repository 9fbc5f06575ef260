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

// Everything is announced once, however long that takes: a small file tells what has been, whatever becomes of a run or
// of the program.
class Announcements {
 public:
  void Read();                        // without a file, the player knows all that he has
  void BeginAnew();                   // as does who starts over
  std::vector<News> Waiting() const;  // skills come last
  void Note(std::span<const News> announced);

 private:
  void Write() const;

  Core::ListSet<Engine::RowId> _known;
};

// What has been unlocked and not yet been looked at.
struct Marks {
  bool toPlay = false, toBuy = false, toUse = false;
};
Marks findMarks(const Data::Components::Profile& profile);

}  // namespace Screens
