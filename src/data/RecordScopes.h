#pragma once
// Scopes for whoever hunts a fault in recorded changes (see RecordManager). The game itself opens neither.

#include "data/EntityExtensions.h"
#include "ecs/RecordManager.h"

namespace Data {

// Remembers from where each change was recorded, and tells when a playback fails.
class LogScope final : public Norvec::ARecordScope {
 public:
  using ARecordScope::ARecordScope;
  void OnRecord(const World& world) override;
  void OnRecord(Entity entity) override;
  void OnFailure() override;
  bool OnClear() override;

 private:
  std::vector<std::string> _logs;
};

// Reports entities that are disposed between the recording of a change and its playback.
class TrackDisposedEntitiesScope final : public Norvec::ARecordScope {
 public:
  using ARecordScope::ARecordScope;
  void OnRecord(Entity entity) override;
  bool OnExecute() override;
  bool OnClear() override { return OnExecute(); }
  void OnClose() override;

 private:
  std::vector<Entity> _tracked;
  std::map<int16_t, Engine::Subscription> _worlds;
};

}  // namespace Data
