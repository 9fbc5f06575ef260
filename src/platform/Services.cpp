#include "platform/Services.h"

#include "core/Localization.h"
#include "engine/Log.h"
#include "engine/device/Application.h"

namespace Platforms {
namespace {

using Global::LifecycleState;
using Global::PlatformType;

constexpr float TIMEOUT_SECONDS = 15;  // for signing in
constexpr std::string_view ENDLESS_MODE = "endless";

#ifdef __ANDROID__
constexpr PlatformType DEVICE = PlatformType::Android;
#else
constexpr PlatformType DEVICE = PlatformType::PC;
#endif

// "de-DE" to "german". Chinese without a country doesn't say which script it means.
std::string_view languageName(std::string_view language) {
  static constexpr std::pair<std::string_view, std::string_view> names[] = {
      {"fr", "french"},      {"de", "german"},      {"it", "italian"},    {"ja", "japanese"},    {"ko", "koreana"},
      {"pt", "brazilian"},   {"ru", "russian"},     {"es", "spanish"},    {"zh-CN", "schinese"}, {"zh-SG", "schinese"},
      {"zh-TW", "tchinese"}, {"zh-HK", "tchinese"}, {"zh-MO", "tchinese"}};
  for (const auto& [start, name] : names)
    if (language.starts_with(start)) return name;
  return "english";
}

class Platform final : public Data::IPlatform {
 public:
  explicit Platform(std::shared_ptr<GameServices> services) : _services(std::move(services)) {}
  PlatformType Type() const override { return DEVICE; }
  std::string Name() const override { return _services->GetName(); }
  bool IsInitialized() const override { return true; }
  std::string GetPlatformLanguage(std::string& locale) const override {
    const std::string_view name = languageName(Engine::Application::language().value_or(""));
    locale = Core::LanguageNameToLocale(name);
    return std::string(name);
  }

 private:
  const std::shared_ptr<GameServices> _services;
};

class LifecycleManager final : public ILifecycleManager {
 public:
  LifecycleState GetState() const override { return _state; }
  void OnFocusChanged(bool hasFocus) override {
    const auto state = hasFocus ? LifecycleState::Focused : LifecycleState::Suspended;
    if (std::exchange(_state, state) != state) StateChanged(state);
  }

 private:
  LifecycleState _state = LifecycleState::Focused;
};

class UserManager final : public IUserManager {
 public:
  explicit UserManager(bool isSignedIn) : _isSignedIn(isSignedIn) {}
  bool IsInitialized() const override { return _isSignedIn; }

 private:
  const bool _isSignedIn;
};

class NetworkManager final : public INetworkManager {
 public:
  explicit NetworkManager(std::shared_ptr<GameServices> services) : _services(std::move(services)) {}
  bool HasConnection() const override { return _services->IsReachable(); }
  Engine::Task<bool> UserCanUseOnlineFeatures() override { co_return true; }

 private:
  const std::shared_ptr<GameServices> _services;
};

Engine::Task<std::string> signIn(std::shared_ptr<GameServices> services) try {
  const auto signingIn = services->SignIn();
  const Task<bool> waiting = Engine::waitFor(signingIn, TIMEOUT_SECONDS);
  if (!co_await waiting) throw Engine::Error("Timeout on signing in");
  co_return signingIn.GetResult().value_or("");
} catch (const std::exception& error) {
  Engine::Log::exception(error, "platform services");
  co_return "";
}

}  // namespace

std::shared_ptr<GameServices> makeLocalGameServices() {
  return std::make_shared<LocalGameServices>(Engine::Application::dataFolder(), achievementNames());
}

Engine::Task<Services> connect() {
  const std::shared_ptr<GameServices> services = makeGameServices();
  const std::string user = co_await signIn(services);
  co_return Services{.platform = std::make_shared<Platform>(services),
                     .lifecycle = std::make_shared<LifecycleManager>(),
                     .user = std::make_shared<UserManager>(!user.empty()),
                     .network = std::make_shared<NetworkManager>(services),
                     .achievements = std::make_shared<Achievements>(services, !user.empty()),
                     .leaderboard = std::make_shared<Leaderboard>(services, std::string(ENDLESS_MODE), user)};
}

}  // namespace Platforms
