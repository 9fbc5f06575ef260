#pragma once
// The platform of builds that belong to no shop or console: there is nobody to sign in to and nothing to wait for.

#include "data/Persistence.h"

namespace Platforms {

struct NoPlatform final : Data::IPlatform {
  Data::PlatformType Type() const override { return Data::PlatformType::NoPlatform; }
  std::string Name() const override { return "No Platform"; }
  bool IsInitialized() const override { return true; }
  std::string GetPlatformLanguage(std::string&) const override { return {}; }
};

}  // namespace Platforms
