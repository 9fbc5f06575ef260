#include "ecs/System.h"

namespace Norvec {

void AEntitySetSystem::Run(float dt) {
  if (!IsEnabled() || Set->Count() == 0) return;
  PreUpdate(dt);
  _walked.assign(Set->GetEntities().begin(), Set->GetEntities().end());
  InSlices(_walked, [&](std::span<const Entity> slice) { Update(dt, slice); });
  Set->Complete();
  PostUpdate(dt);
}

void AEntitySetSystem::Update(float dt, std::span<const Entity> entities) {
  const unsigned departures = Set->Departures();
  for (const Entity entity : entities)
    if (Set->Departures() == departures || Set->Contains(entity)) Update(dt, entity);
}

SequentialSystem::SequentialSystem(std::vector<std::unique_ptr<ISystem>> systems) : _systems(std::move(systems)) {
  std::erase(_systems, nullptr);
}

void SequentialSystem::Run(float dt) {
  if (!IsEnabled()) return;
  for (const auto& system : _systems) system->Run(dt);
}

void LinkedSequentialSystem::SetEnabled(bool enabled) {
  if (enabled == IsEnabled()) return;
  ISystem::SetEnabled(enabled);
  for (const auto& system : Systems()) system->SetEnabled(enabled);
}

}  // namespace Norvec
