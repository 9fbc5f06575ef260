#include "platform/Standing.h"

#include "data/Messages.h"
#include "engine/Log.h"
#include "worlds/WorldManager.h"

namespace Platforms {

using Data::Components::Profile;
using Managers::WorldManager;
namespace Worlds = Global::Worlds;

Standing::Standing(const Services& services)
    : _network(services.network), _leaderboard(services.leaderboard), _root(*WorldManager::GetWorld(Worlds::ROOT)) {
  _connected = _network->Connected.Subscribe([this] { Refresh(); });
  _runEnded =
      WorldManager::GetWorld(Worlds::INPUT)->Subscribe<Data::Messages::DestroySessionMessage>([this](const auto&) {
        if (!_root.Get<Profile>().survivalPointsSynchronized) Refresh();
      });
  Refresh();
}

Task<> Standing::Refresh() {
  Profile& profile = _root.Get<Profile>();
  const Task<bool> asking = _network->UserCanUseOnlineFeatures();
  if (!_network->HasConnection() || !co_await asking) co_return;
  const bool hasArrived = profile.survivalPointsSynchronized;
  if (!hasArrived) {
    const Task<bool> sending = _leaderboard->SendUserScoreAsync(static_cast<uint32_t>(profile.survivalPoints));
    profile.survivalPointsSynchronized = co_await sending;
    if (!profile.survivalPointsSynchronized) co_return;
    co_await Engine::delay(2);  // until it counts there
  }
  const auto loading = _leaderboard->GetUserEntryAsync();
  const auto entry = co_await loading;
  if (hasArrived && profile.survivalPoints > int64_t(entry ? entry->GetValue() : 0)) {
    profile.survivalPointsSynchronized = false;
    const Task<> again = Refresh();
    co_return co_await again;
  }
  if (entry) {
    const int32_t points = static_cast<int32_t>(std::min<uint32_t>(entry->GetValue(), INT32_MAX));
    if (points < profile.survivalPoints) {
      Engine::Log::error(
          "ERROR: Attempt to rewrite with fewer points. Points from server: {0}. Points from profile: {1}", points,
          profile.survivalPoints);
    } else {
      profile.survivalPoints = points;
    }
    profile.survivalPosition = static_cast<int32_t>(entry->GetPosition());
  }
  _root.NotifyChanged<Profile>();
}

}  // namespace Platforms
