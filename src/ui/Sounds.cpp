#include "ui/Sounds.h"

#include "data/Contracts.h"
#include "worlds/WorldManager.h"

namespace UI {

void playSound(const std::string& group) { startSound(group); }

std::shared_ptr<Data::Contracts::ISoundToken> startSound(const std::string& group) {
  Norvec::World* root = Managers::WorldManager::GetWorld(Global::Worlds::ROOT);
  auto* sounds = root ? root->TryGet<Data::ISoundManager>() : nullptr;
  return sounds ? sounds->PlayOneShot(group, {}, 0, 1) : nullptr;
}

}  // namespace UI
