#pragma once
// The one recorder of a world, a component of it that must be there before a system records anything. Systems record
// through it while they walk their entities and play the changes back in their last step; any system's Execute applies
// everybody's changes. Scopes opened on it see every call first, the last one opened before the others.
//
//   world.Set<RecordManager>(std::make_shared<RecordManager>());

#include <vector>

#include "ecs/EntityCommandRecorder.h"

namespace Norvec {

class RecordManager;

class ARecordScope {
 public:
  explicit ARecordScope(RecordManager& manager) : _manager(&manager) {}
  virtual ~ARecordScope() { Close(); }
  ARecordScope(const ARecordScope&) = delete;
  ARecordScope& operator=(const ARecordScope&) = delete;

  // In force until the token is dropped.
  [[nodiscard]] Subscription Open();
  void Close();

  // False keeps the call from those below.
  virtual bool OnExecute() { return true; }
  virtual bool OnClear() { return true; }
  virtual void OnRecord(const World&) {}
  virtual void OnRecord(Entity) {}
  virtual void OnFailure() {}  // a change could not be made; the error passes on afterwards
  virtual void OnClose() {}

 private:
  friend class RecordManager;

  RecordManager* _manager;  // none once it has gone
};

class RecordManager {
 public:
  RecordManager() = default;
  ~RecordManager();
  RecordManager(const RecordManager&) = delete;
  RecordManager& operator=(const RecordManager&) = delete;

  // Shared by reference: the component on the world is this object, not a copy.
  using Holder = std::shared_ptr<RecordManager>;

  WorldRecord Record(const World& world);
  EntityRecord Record(Entity entity);
  void Execute();
  void Clear();

 private:
  friend class ARecordScope;

  EntityCommandRecorder _recorder;
  std::vector<ARecordScope*> _scopes;  // last opened last
};

// Keeps handlers that run inside a system's walk from applying the system's changes early. Open it around each message
// that is published during a walk.
class BlockExecutionScope final : public ARecordScope {
 public:
  using ARecordScope::ARecordScope;
  bool OnExecute() override { return false; }
  bool OnClear() override { return false; }
};

}  // namespace Norvec
