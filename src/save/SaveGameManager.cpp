#include "save/SaveGameManager.h"

#include "save/Cipher.h"
#include "save/WorldFormatter.h"

namespace Save {

using Data::Components::SaveGame;

std::filesystem::path SaveGameManager::GetPath(const std::string& filename) const {
  if (filename.empty() && !_lastPath.empty()) return _lastPath;
  if (std::filesystem::path(filename).is_absolute()) return filename;
  const std::filesystem::path name = (filename.empty() ? KEPT_RUN : filename) + ".bin";
  if (*name.lexically_normal().begin() == "..")
    throw Engine::ArgumentError(filename + " leads out of the saves' folder");
  return _files.Dirpath() / FOLDER / name;
}

bool SaveGameManager::HasSavedGame(const std::string& filename) const {
  const std::filesystem::path path = GetPath(filename);
  return _writing.IsUnderWay() || (path != _forgotten && _files.FileExists(path));
}

bool SaveGameManager::Delete(const std::string& filename) {
  _writing.Finish();
  Forget(filename);
  try {
    _files.Delete(_forgotten);
    return true;
  } catch (const std::exception& error) {
    Engine::Log::exception(error);
    return false;
  }
}

// The end of the encrypted world is never the same twice.
std::vector<uint8_t> SaveGameManager::GetMark(const std::string& filename) try {
  constexpr size_t LENGTH = 16;  // bytes
  _writing.Finish();
  const std::filesystem::path path = GetPath(filename);
  if (!_files.FileExists(path)) return {};
  const std::vector<uint8_t> bytes = _files.Read(path, FileForm::Bytes);
  return {bytes.end() - static_cast<ptrdiff_t>(std::min(LENGTH, bytes.size())), bytes.end()};
} catch (const std::exception& error) {
  Engine::Log::exception(error);
  return {};
}

void SaveGameManager::Pack(World& game) {
  _writing.Finish();
  ::Save::ValueWriter writer;
  writer.bytes = std::move(_packed);
  writer.bytes.clear();
  ::Save::writeWorld(writer, game);
  _packed = std::move(writer.bytes);
  _forgotten.clear();
}

void SaveGameManager::Save(World& game, const std::string& filename) {
  Pack(game);
  const std::filesystem::path path = GetPath(filename);
  Write(path);
  _isFailing = false;
  _lastPath = path;
}

void SaveGameManager::SaveLater(World& game, const std::string& filename,
                                std::function<void(const std::string& mistake)> onFailure) {
  Pack(game);
  _lastPath = GetPath(filename);
  _writing.Begin([this, path = _lastPath] { Write(path); },
                 [this, onFailure = std::move(onFailure)](const std::string& mistake) {
                   if (!mistake.empty()) return onFailure(mistake);
                   _isFailing = false;
                 });
}

void SaveGameManager::Write(const std::filesystem::path& path) const {
  const SaveGame record{applicationVersion(), true, ::Save::Cipher::encrypt(_packed)};
  _files.Write(path, FileForm::Bytes, ::Save::pack(record));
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

std::shared_ptr<World> SaveGameManager::Load(const std::string& filename) {
  _writing.Finish();
  return Read(GetPath(filename));
}

Engine::Task<std::shared_ptr<World>> SaveGameManager::LoadAsync(std::string filename) {
  _writing.Finish();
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

}  // namespace Save
