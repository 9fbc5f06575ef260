#include "engine/device/Application.h"

#include <SDL.h>
#include <fcntl.h>
#include <sys/file.h>

#include <thread>

#include "BuildSettings.h"
#include "engine/Errors.h"
#include "engine/Log.h"
#include "engine/loop/Loop.h"

namespace Engine {
namespace {

std::filesystem::path folder;
std::vector<std::string> commandLine;

}  // namespace

const std::string& Application::version() {
  static const std::string version = QUIB_VERSION;
  return version;
}

const std::vector<std::string>& Application::arguments() { return commandLine; }
void Application::setArguments(std::vector<std::string> words) { commandLine = std::move(words); }

const std::filesystem::path& Application::dataFolder() {
  if (folder.empty()) {
    char* const preferred = SDL_GetPrefPath("Quib", "Quib");
    setDataFolder(preferred ? preferred : std::filesystem::absolute("data"));  // beside the game, without a home
    SDL_free(preferred);
  }
  return folder;
}

void Application::setDataFolder(std::filesystem::path path) {
  folder = std::move(path);
  std::error_code ignored;  // the game tells the player when it can't write there
  create_directories(folder, ignored);
}

void Application::claimDataFolder() {
  // Stays open: the system lets go of the folder when the program ends, in whatever way.
  const int descriptor = open(dataFolder().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  for (int tries = 10; flock(descriptor, LOCK_EX | LOCK_NB) && errno == EWOULDBLOCK; --tries) {
    if (tries == 0) throw InvalidOperationError("It is running already.");
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
  }
}

std::optional<std::string> Application::language() {
  if (Loop::IsRunning() && Loop::Get().IsDriven()) return "en-US";  // the same everywhere
  SDL_Locale* const preferred = SDL_GetPreferredLocales();
  std::optional<std::string> language;
  if (preferred && preferred->language) {
    language = preferred->language;
    if (preferred->country) *language += fmt::format("-{}", preferred->country);
  }
  SDL_free(preferred);
  return language;
}

void Application::openAddress(const std::string& address) {
  if (Loop::IsRunning() && Loop::Get().IsDriven()) return Log::message("Opens {}", address);
  if (SDL_OpenURL(address.c_str())) Log::warning("{} does not open: {}", address, SDL_GetError());
}

void Application::tell(const std::string& text) {
  if (Loop::IsRunning() && Loop::Get().IsDriven()) return Log::message("{}", text);
  SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, "Quib", text.c_str(), nullptr);
}

}  // namespace Engine
