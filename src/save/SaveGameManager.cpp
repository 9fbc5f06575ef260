#include "save/SaveGameManager.h"

#include "save/Cipher.h"
#include "save/WorldFormatter.h"

namespace Managers {

using Data::Components::SaveGame;

std::filesystem::path SaveGameManager::GetPath(const std::string& filename) const {
  if (filename.empty() && !_lastPath.empty()) return _lastPath;
  if (std::filesystem::path(filename).is_absolute()) return filename;
  return _files.Dirpath() / "savegame" / ((filename.empty() ? "savegame" : filename) + ".bin");
}

void SaveGameManager::Save(World& game, const std::string& filename) {
  ::Save::ValueWriter writer;
  ::Save::writeWorld(writer, game);
  const SaveGame record{applicationVersion(), true, ::Save::Cipher::encrypt(writer.bytes)};
  _lastPath = GetPath(filename);
  _files.Write(_lastPath, FileForm::Bytes, ::Save::pack(record));
}

std::shared_ptr<World> SaveGameManager::Read(const std::filesystem::path& path) const {
  const auto record = ::Save::unpack<SaveGame>(_files.Read(path, FileForm::Bytes));
  if (!record.alwaysTrue || !record.version) return nullptr;
  return ::Save::readWorld(::Save::Cipher::decrypt(record.world));
}

std::shared_ptr<World> SaveGameManager::Load(const std::string& filename) const { return Read(GetPath(filename)); }

Engine::Task<std::shared_ptr<World>> SaveGameManager::LoadAsync(std::string filename) const {
  const std::filesystem::path path = GetPath(filename);
  std::shared_ptr<World> world;
  std::exception_ptr error;
  co_await Engine::toBackground();
  try {
    world = Read(path);
  } catch (...) {
    error = std::current_exception();
  }
  co_await Engine::toMain();
  if (error) std::rethrow_exception(error);
  co_return world;
}

}  // namespace Managers
