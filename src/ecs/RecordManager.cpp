#include "ecs/RecordManager.h"

namespace Norvec {

Subscription ARecordScope::Open() {
  if (!_manager) return {};
  Close();
  _manager->_scopes.push_back(this);
  return Subscription([this] { Close(); });
}

void ARecordScope::Close() {
  if (_manager && std::erase(_manager->_scopes, this)) OnClose();
}

RecordManager::~RecordManager() {
  for (ARecordScope* scope : _scopes) scope->_manager = nullptr;
}

WorldRecord RecordManager::Record(const World& world) {
  for (auto scope = _scopes.rbegin(); scope != _scopes.rend(); ++scope) (*scope)->OnRecord(world);
  return _recorder.Record(world);
}

EntityRecord RecordManager::Record(Entity entity) {
  for (auto scope = _scopes.rbegin(); scope != _scopes.rend(); ++scope) (*scope)->OnRecord(entity);
  return _recorder.Record(entity);
}

void RecordManager::Execute() {
  for (auto scope = _scopes.rbegin(); scope != _scopes.rend(); ++scope)
    if (!(*scope)->OnExecute()) return;
  try {
    _recorder.Execute();
  } catch (...) {
    for (ARecordScope* scope : _scopes) scope->OnFailure();
    throw;
  }
}

void RecordManager::Clear() {
  for (auto scope = _scopes.rbegin(); scope != _scopes.rend(); ++scope)
    if (!(*scope)->OnClear()) return;
  _recorder.Clear();
}

}  // namespace Norvec
