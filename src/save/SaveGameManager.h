#pragma once
// Writes a run's world to a file and reads it back. The file holds the version, the mark of a valid record and the
// encrypted world.

#include "engine/loop/Background.h"
#include "engine/loop/Task.h"
#include "save/PersistentDataManager.h"

namespace Save {

class SaveGameManager {
 public:
  SAVED(Never)
  static inline const std::string FOLDER = "savegame";    // of all saved runs
  static inline const std::string KEPT_RUN = "savegame";  // stands still until the player goes on with it

  explicit SaveGameManager(World& world) : _files(world.Get<IFileManager>()) {}
  virtual ~SaveGameManager() = default;

  // A name stands for a file of the folder; without one it is the file of the last save, or the kept run.
  std::filesystem::path GetPath(const std::string& filename = {}) const;
  bool HasSavedGame(const std::string& filename = {}) const;

  // The run is safe on the disk when this returns.
  void Save(World& game, const std::string& filename = {});
  // As it is now, but the file is made beside the loop. Whoever wants it meanwhile waits.
  void SaveLater(World& game, const std::string& filename, std::function<void(const std::string& mistake)> onFailure);
  // Whether this failure is the first one since a save that worked. The player needn't hear of the others.
  bool IsNewFailure() { return !std::exchange(_isFailing, true); }
  // From now until the next save, the file counts as gone.
  void Forget(const std::string& filename) { _forgotten = GetPath(filename); }
  // Forgets the file and removes it. False when it can't be removed.
  bool Delete(const std::string& filename);
  // Tells the file from all others that are ever written; empty without one.
  std::vector<uint8_t> GetMark(const std::string& filename);
  // Null for a file that is no valid save; an error for a missing or damaged one. Either is set aside, so that the next
  // save doesn't replace it. The world is still to be built: hand it to the game world's builder.
  std::shared_ptr<World> Load(const std::string& filename = {});
  // The same beside the loop.
  Engine::Task<std::shared_ptr<World>> LoadAsync(std::string filename = {});

 private:
  std::shared_ptr<World> Read(const std::filesystem::path& path) const;
  void Pack(World& game);
  void Write(const std::filesystem::path& path) const;  // what is packed

  IFileManager& _files;
  std::filesystem::path _lastPath;
  std::filesystem::path _forgotten;
  bool _isFailing = false;
  std::vector<uint8_t> _packed;         // the last world. A new one goes into its memory: asking for that takes a while
  Engine::Background::Errand _writing;  // last: it uses all of the above
};

}  // namespace Save
