#include "ecs/System.h"

#include "engine/Log.h"
#include "engine/TypeName.h"

namespace Norvec {

// A kind of error is its text without numbers, since those tell one entity from another.
void ISystem::LogFailure(const std::exception& error) {
  static std::mutex lock;  // slices fail at the same time
  std::string kind = error.what();
  std::erase_if(kind, [](char c) { return c >= '0' && c <= '9'; });
  {
    const std::scoped_lock guard(lock);
    if (std::ranges::find(_knownFailures, kind) != _knownFailures.end()) return;
    _knownFailures.push_back(kind);
  }
  Engine::Log::exception(error, Engine::readableName(typeid(*this)));
}

void AQuerySystem::SetQuery(EntityQueryBuilder query, bool isShared) {
  Describe(query);
  Connect(query, isShared && !query.Filter().IsReactive() && query.Matcher().Predicates().empty());
}

RecordManager& AQuerySystem::Recorder() {
  if (!_recorder) _recorder = &_world.Get<RecordManager>();
  return *_recorder;
}

void AQuerySystem::PlayBack() {
  const auto untilDone = [this](const auto& play) {  // after a failure, the next call goes on with what is left
    while (!Attempt(play)) continue;
  };
  if (!_messages.IsEmpty()) untilDone([this] { _messages.Publish(_world); });
  if (_recorder) untilDone([this] { _recorder.load()->Execute(); });
}

void AEntitySetSystem::Run(float dt) {
  if (!IsEnabled() || Set->Count() == 0) return;
  Attempt([&] {
    PreUpdate(dt);
    const auto walked = copyOf(Set->GetEntities());
    InSlices(*walked, [&](std::span<const Entity> slice) { Update(dt, slice); });
  });
  Set->Complete();
  Attempt([&] { PostUpdate(dt); });
  PlayBack();
}

void AEntitySetSystem::Update(float dt, std::span<const Entity> entities) {
  const unsigned departures = Set->Departures();
  for (const Entity entity : entities)
    if (Set->Departures() == departures || Set->Contains(entity)) Take(entity, [&] { Update(dt, entity); });
}

SequentialSystem::SequentialSystem(std::vector<std::unique_ptr<ISystem>> systems) : _systems(std::move(systems)) {
  std::erase(_systems, nullptr);
}

void SequentialSystem::Run(float dt) {
  if (!IsEnabled()) return;
  for (const auto& system : _systems) system->Attempt([&] { system->Run(dt); });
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
