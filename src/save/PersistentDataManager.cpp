#include "save/PersistentDataManager.h"

#include "BuildSettings.h"

namespace Managers {

const Version& applicationVersion() {
  static const Version version = Version::FromText(QUIB_VERSION);
  return version;
}

}  // namespace Managers
