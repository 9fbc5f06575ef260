#include "ui/Sounds.h"

#include "data/Contracts.h"
#include "worlds/WorldManager.h"

namespace UI {

void playSound(const std::string& group) {
  Norvec::World* root = Managers::WorldManager::GetWorld(Global::Worlds::ROOT);
  if (auto* sounds = root ? root->TryGet<Data::ISoundManager>() : nullptr) sounds->PlayOneShot(group, {}, 0, 1);
}

}  // namespace UI
