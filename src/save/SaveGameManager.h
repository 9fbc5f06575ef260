#pragma once
// Writes a run's world to a file and reads it back. The file holds the version, the mark of a valid record and the
// encrypted world.

#include "engine/loop/Task.h"
#include "save/PersistentDataManager.h"

namespace Managers {

class SaveGameManager {
 public:
  SAVED(Never)
  explicit SaveGameManager(World& world) : _files(world.Get<IFileManager>()) {}
  virtual ~SaveGameManager() = default;

  // A name stands for a file of the folder "savegame"; without one it is the file of the last save, or "savegame".
  std::filesystem::path GetPath(const std::string& filename = {}) const;
  bool HasSavedGame(const std::string& filename = {}) const { return _files.FileExists(GetPath(filename)); }

  // The run is safe on the disk when this returns.
  void Save(World& game, const std::string& filename = {});
  void Delete(const std::string& filename) { _files.Delete(GetPath(filename)); }
  // Null for a file that is no valid save; an error for a missing or damaged one. Either is set aside, so that the next
  // save doesn't replace it. The world is still to be built: hand it to the game world's builder.
  std::shared_ptr<World> Load(const std::string& filename = {}) const;
  // The same beside the loop.
  Engine::Task<std::shared_ptr<World>> LoadAsync(std::string filename = {}) const;

 private:
  std::shared_ptr<World> Read(const std::filesystem::path& path) const;

  IFileManager& _files;
  std::filesystem::path _lastPath;
};

}  // namespace Managers
