/*
 * Supplies what every kind of record shares: the version of this build, which marks records, and
 * the messages about damaged files and failing writes, the latter sent only while the input world
 * exists.
 */
#include "save/PersistentDataManager.h"

#include "BuildSettings.h"
#include "worlds/WorldManager.h"

namespace Save {

using Managers::WorldManager;

const Version& applicationVersion() {
  // Parsed once, at the first call; the reference stays valid afterwards.
  static const Version version = Version::FromText(QUIB_VERSION);
  return version;
}

Data::Messages::FailureMessage messageOfDamage(const std::filesystem::path& file, bool hasCopy) {
  return {hasCopy ? "Failure.FileReplaced" : "Failure.FileLost", file.filename().string() + ".unreadable"};
}

void tellOfFailure(const std::string& mistake) {
  if (World* input = WorldManager::GetWorld(Global::Worlds::INPUT))
    input->Publish(Data::Messages::FailureMessage{"Failure.NotSaving", mistake});
}

}  // namespace Save
