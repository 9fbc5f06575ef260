#include "engine/device/Application.h"
#include "platform/Services.h"

namespace Platforms {
namespace {

using Global::LifecycleState;
using Global::PlatformType;

class NoPlatform final : public Data::IPlatform {
 public:
  explicit NoPlatform(bool isInitialized) : _isInitialized(isInitialized) {}
  PlatformType Type() const override { return PlatformType::NoPlatform; }
  std::string Name() const override { return "No Platform"; }
  bool IsInitialized() const override { return _isInitialized; }
  std::string GetPlatformLanguage(std::string&) const override { return {}; }

 private:
  const bool _isInitialized;
};

class NoPlatformLifecycleManager final : public ILifecycleManager {
 public:
  LifecycleState GetState() const override { return _state; }
  void OnFocusChanged(bool hasFocus) override {
    const auto state = hasFocus ? LifecycleState::Focused : LifecycleState::Suspended;
    if (std::exchange(_state, state) != state) StateChanged(state);
  }

 private:
  LifecycleState _state = LifecycleState::Focused;
};

class NoPlatformUserManager final : public IUserManager {
 public:
  bool IsInitialized() const override { return true; }
};

class NoPlatformNetworkManager final : public INetworkManager {
 public:
  bool HasConnection() const override { return Engine::Application::isOnline(); }
  Engine::Task<bool> UserCanUseOnlineFeatures() override { co_return true; }
};

}  // namespace

Services offline(bool isInitialized) {
  return {std::make_shared<NoPlatform>(isInitialized), std::make_shared<NoPlatformLifecycleManager>(),
          std::make_shared<NoPlatformUserManager>(), std::make_shared<NoPlatformNetworkManager>()};
}

}  // namespace Platforms
