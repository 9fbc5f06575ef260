#include "data/RecordScopes.h"

#include <execinfo.h>

#include "engine/Log.h"

namespace Data {
namespace {

std::string stackTrace() {
  void* frames[32];
  const int count = backtrace(frames, 32);
  const std::unique_ptr<char*, decltype(&std::free)> names(backtrace_symbols(frames, count), &std::free);
  std::string text;
  for (int i = 2; names && i < count; ++i) text += fmt::format("{}\n", names.get()[i]);  // without this and the scope
  return text;
}

}  // namespace

void LogScope::OnRecord(const World& world) {
  _logs.push_back(fmt::format("Record on world[{}]. StackTrace:\n{}", world.WorldId, stackTrace()));
}

void LogScope::OnRecord(Entity entity) {
  _logs.push_back(fmt::format("Record on entity[{}]. StackTrace:\n{}", entity.ToText(), stackTrace()));
}

void LogScope::OnFailure() {
  if (_logs.empty()) return;
  Engine::Log::error("Accumulated recorder logs before exception is thrown [next {} logs] ==>", _logs.size());
  for (size_t i = 0; i < _logs.size(); ++i) Engine::Log::error("{}: {}", i + 1, _logs[i]);
  _logs.clear();
}

bool LogScope::OnClear() {
  _logs.clear();
  return true;
}

void TrackDisposedEntitiesScope::OnRecord(Entity entity) {
  if (!entity.IsAlive()) return;
  _tracked.push_back(entity);
  auto& subscription = _worlds[entity.WorldId];
  if (subscription) return;
  subscription = entity.GetWorld()->SubscribeEntityDisposed([this](Entity disposed) {
    if (std::find(_tracked.begin(), _tracked.end(), disposed) != _tracked.end())
      Engine::Log::error("[{}]({}) is disposed while it's tracked by recorder.", disposed.ToText(), GetName(disposed));
  });
}

bool TrackDisposedEntitiesScope::OnExecute() {
  _tracked.clear();
  return true;
}

void TrackDisposedEntitiesScope::OnClose() {
  _worlds.clear();
  _tracked.clear();
}

}  // namespace Data
