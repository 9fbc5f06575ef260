#include "ui/kit/PlatformAdaptation.h"

#include "data/Persistence.h"
#include "worlds/WorldManager.h"

namespace UI {

void ActionOnPlatform::Start() {
  Keep(Managers::WorldManager::SubscribeWorld(Global::Worlds::ROOT, [this](Norvec::World* root) {
    if (root && root->Has<Data::IPlatform>()) OnPlatform(root->Get<Data::IPlatform>().Type());
  }));
}

void SetActiveOnPlatform::OnPlatform(PlatformType platform) {
  for (const auto& [mask, object] : _active)
    if (object) object->SetActive(has(mask, platform));
  for (const auto& [mask, object] : _inactive)
    if (object) object->SetActive(!has(mask, platform));
}

void ComponentParameterChangeOnPlatform::OnPlatform(PlatformType platform) {
  if (has(_platformType, platform)) ChangeParameter();
}

}  // namespace UI
