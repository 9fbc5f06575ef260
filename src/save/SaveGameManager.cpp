#include "save/SaveGameManager.h"

#include "save/Cipher.h"
#include "save/WorldFormatter.h"

namespace Managers {

using Data::Components::SaveGame;

std::filesystem::path SaveGameManager::GetPath(const std::string& filename) const {
  if (filename.empty() && !_lastPath.empty()) return _lastPath;
  if (std::filesystem::path(filename).is_absolute()) return filename;
  const std::filesystem::path name = (filename.empty() ? KEPT_RUN : filename) + ".bin";
  if (*name.lexically_normal().begin() == "..")
    throw Engine::ArgumentError(filename + " leads out of the saves' folder");
  return _files.Dirpath() / "savegame" / name;
}

void SaveGameManager::Save(World& game, const std::string& filename) {
  FinishWriting();
  ::Save::ValueWriter writer;
  ::Save::writeWorld(writer, game);
  const std::filesystem::path path = GetPath(filename);
  Write(path, writer.bytes);
  _lastPath = path;
}

void SaveGameManager::SaveLater(World& game, const std::string& filename,
                                std::function<void(const std::string& mistake)> onFailure) {
  FinishWriting();
  ::Save::ValueWriter writer;
  ::Save::writeWorld(writer, game);
  _lastPath = GetPath(filename);
  const auto mistake = std::make_shared<std::string>();
  _writing = Engine::Background::runInTurn(
      [this, path = _lastPath, world = std::move(writer.bytes), mistake] {
        try {
          Write(path, world);
        } catch (const std::exception& error) {
          *mistake = error.what();
          throw;
        }
      },
      [this, mistake, onFailure = std::move(onFailure)] {
        _writing = 0;
        if (!mistake->empty()) onFailure(*mistake);
      });
}

void SaveGameManager::Write(const std::filesystem::path& path, std::span<const uint8_t> world) const {
  const SaveGame record{applicationVersion(), true, ::Save::Cipher::encrypt(world)};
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
  FinishWriting();
  return Read(GetPath(filename));
}

Engine::Task<std::shared_ptr<World>> SaveGameManager::LoadAsync(std::string filename) {
  FinishWriting();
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
