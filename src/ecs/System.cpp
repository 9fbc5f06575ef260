#include "ecs/System.h"

#include "engine/Log.h"
#include "engine/TypeName.h"

namespace Norvec {

void AQuerySystem::SetQuery(EntityQueryBuilder query, bool isShared) {
  Describe(query);
  Connect(query, isShared && !query.Filter().IsReactive() && query.Matcher().Predicates().empty());
}

RecordManager& AQuerySystem::Recorder() {
  if (!_recorder) _recorder = &_world.Get<RecordManager>();
  return *_recorder;
}

void AQuerySystem::PlayBack() {
  if (!_messages.IsEmpty()) _messages.Publish(_world);
  if (_recorder) _recorder.load()->Execute();
}

void AEntitySetSystem::Run(float dt) {
  if (!IsEnabled() || Set->Count() == 0) return;
  PreUpdate(dt);
  _walked.assign(Set->GetEntities().begin(), Set->GetEntities().end());
  InSlices(_walked, [&](std::span<const Entity> slice) { Update(dt, slice); });
  Set->Complete();
  PostUpdate(dt);
  PlayBack();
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
  for (const auto& system : _systems) {
    try {
      system->Run(dt);
    } catch (const std::exception&) {
      Engine::Log::error("{} has failed", Engine::readableName(typeid(*system)));
      throw;
    }
  }
}

LinkedSequentialSystem::LinkedSequentialSystem(std::vector<std::unique_ptr<ISystem>> systems)
    : SequentialSystem(std::move(systems)) {
  for (const auto& system : _systems) system->SetEnabled(true);
}

LinkedSequentialSystem::~LinkedSequentialSystem() {
  while (!_systems.empty()) _systems.pop_back();
}

void LinkedSequentialSystem::SetEnabled(bool enabled) {
  if (enabled == IsEnabled()) return;
  ISystem::SetEnabled(enabled);
  for (const auto& system : _systems) system->SetEnabled(enabled);
}

}  // namespace Norvec
