#include "save/PersistentDataManager.h"

#include "BuildSettings.h"
#include "worlds/WorldManager.h"

namespace Managers {

const Version& applicationVersion() {
  static const Version version = Version::FromText(QUIB_VERSION);
  return version;
}

Data::Messages::FailureMessage messageOfDamage(const std::filesystem::path& file, bool hasCopy) {
  return {
      fmt::format("{} was damaged.", file.filename().string()),
      fmt::format("It is kept beside it as {}.unreadable. {}", file.filename().string(),
                  hasCopy ? "The copy of the last start takes its place." : "There was no copy, so it begins anew.")};
}

void tellOfFailure(const std::string& mistake) {
  if (World* input = WorldManager::GetWorld(Global::Worlds::INPUT))
    input->Publish(Data::Messages::FailureMessage{"Your progress is not being saved:", mistake});
}

}  // namespace Managers
