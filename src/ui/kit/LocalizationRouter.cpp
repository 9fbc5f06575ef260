#include "ui/kit/LocalizationRouter.h"

#include "data/Messages.h"
#include "worlds/WorldManager.h"

namespace UI {

void LocalizationRouter::Awake() {
  AContextableComponent::Awake();
  Norvec::World& root = *Managers::WorldManager::GetWorld(Global::Worlds::ROOT);
  Keep(root.Subscribe<Data::Messages::SetLanguage>([this](const auto& chosen) {
    const LocalizationData data{chosen.language, chosen.isAsian};
    Engine::Routine::Start(
        this, [this, data] { return Publish(data); }, Engine::Segment::RealTime);
  }));
}

Engine::Routine LocalizationRouter::Publish(LocalizationData data) const {
  using InputRouting::PublishMode;
  for (int i = 0; i < _framesDelay; ++i) co_await Engine::Wait::frame();
  if (_publishMode == PublishMode::PublishLocal) PublishDownLocal(data);
  if (_publishMode == PublishMode::PublishUp) AContextableComponent::PublishUp(data);
  if (_publishMode == PublishMode::PublishDown) AContextableComponent::PublishDown(data);
}

}  // namespace UI
