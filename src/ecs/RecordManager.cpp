#include "ecs/RecordManager.h"

#include "engine/Log.h"

namespace Norvec {

Subscription ARecordScope::Open() {
  if (!_manager) return {};
  Close();
  _manager->_scopes.push_back(this);
  return Subscription([this] { Close(); });
}

void ARecordScope::Close() {
  if (_manager) std::erase(_manager->_scopes, this);
}

RecordManager::~RecordManager() {
  for (ARecordScope* scope : _scopes) scope->_manager = nullptr;
}

EntityRecord RecordManager::Record(Entity entity) {
  for (auto scope = _scopes.rbegin(); scope != _scopes.rend(); ++scope) (*scope)->OnRecord(entity);
  return _recorder.Record(entity);
}

void RecordManager::Execute() {
  for (auto scope = _scopes.rbegin(); scope != _scopes.rend(); ++scope)
    if (!(*scope)->OnExecute()) return;
  _recorder.Execute();
}

void RecordManager::Clear() {
  for (auto scope = _scopes.rbegin(); scope != _scopes.rend(); ++scope)
    if (!(*scope)->OnClear()) return;
  _recorder.Clear();
}

void TrackDisposedEntitiesScope::OnRecord(Entity entity) {
  if (!entity.IsAlive()) return;
  _tracked.push_back(entity);
  for (const auto& [worldId, subscription] : _worlds)
    if (worldId == entity.WorldId) return;
  _worlds.emplace_back(entity.WorldId, entity.GetWorld()->SubscribeEntityDisposed([this](Entity disposed) {
    if (std::find(_tracked.begin(), _tracked.end(), disposed) != _tracked.end())
      Engine::Log::error("[{}] is disposed while it's tracked by recorder.", disposed.ToText());
  }));
}

bool TrackDisposedEntitiesScope::OnExecute() {
  _tracked.clear();
  return true;
}

}  // namespace Norvec
