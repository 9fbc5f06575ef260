#pragma once
// Saved games that a player's account keeps, by name. This build knows no such service.

#include "engine/loop/Task.h"

namespace Platforms::Files {

class ICloudSavedGames {
 public:
  virtual ~ICloudSavedGames() = default;

  virtual Engine::Task<std::optional<std::vector<uint8_t>>> Read(std::string fileName) = 0;
  virtual Engine::Task<bool> Write(std::string fileName, std::vector<uint8_t> data) = 0;
  virtual Engine::Task<> Delete(std::string fileName) = 0;

  Engine::Task<bool> Copy(std::string sourceFileName, std::string destFileName) {
    if (sourceFileName == destFileName) co_return false;
    const auto data = co_await Read(sourceFileName);
    if (!data) co_return false;
    co_return co_await Write(destFileName, *data);
  }
};

class NoCloudSavedGames final : public ICloudSavedGames {
 public:
  Engine::Task<std::optional<std::vector<uint8_t>>> Read(std::string) override { co_return std::nullopt; }
  Engine::Task<bool> Write(std::string, std::vector<uint8_t>) override { co_return false; }
  Engine::Task<> Delete(std::string) override { co_return; }
};

}  // namespace Platforms::Files
