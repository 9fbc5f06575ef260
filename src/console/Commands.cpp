#include "console/Commands.h"

namespace DeveloperConsole {

void addCommands(Engine::Console& console) {
  for (const auto make : {makeCheats, makeQuib, makeSkills, makeDrops, makeUnits, makeRuleSets}) console.Add(make());
}

}  // namespace DeveloperConsole
