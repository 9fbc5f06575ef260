#include "save/SaveGameManager.h"

#include "save/Cipher.h"
#include "save/WorldFormatter.h"

namespace Managers {

using Data::Components::SaveGame;

std::filesystem::path SaveGameManager::GetPath(const std::string& filename) const {
  if (filename.empty() && !_lastPath.empty()) return _lastPath;
  if (std::filesystem::path(filename).is_absolute()) return filename;
  const std::filesystem::path name = (filename.empty() ? "savegame" : filename) + ".bin";
  if (*name.lexically_normal().begin() == "..")
    throw Engine::ArgumentError(filename + " leads out of the saves' folder");
  return _files.Dirpath() / "savegame" / name;
}

void SaveGameManager::Save(World& game, const std::string& filename) {
  ::Save::ValueWriter writer;
  ::Save::writeWorld(writer, game);
  const SaveGame record{applicationVersion(), true, ::Save::Cipher::encrypt(writer.bytes)};
  const std::filesystem::path path = GetPath(filename);
  _files.Write(path, FileForm::Bytes, ::Save::pack(record));
  _lastPath = path;
}

std::shared_ptr<World> SaveGameManager::Read(const std::filesystem::path& path) const {
  const std::vector<uint8_t> bytes = _files.Read(path, FileForm::Bytes);
  std::shared_ptr<World> world;
  try {
    const auto record = ::Save::unpack<SaveGame>(bytes);
    if (record.alwaysTrue && record.version) world = ::Save::readWorld(::Save::Cipher::decrypt(record.world));
  } catch (...) {
    _files.SetAside(path);
    throw;
  }
  if (!world) _files.SetAside(path);
  return world;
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
