#include "console/Commands.h"
#include "data/Messages.h"
#include "data/Shop.h"
#include "data/Skills.h"
#include "database/NumberTexts.h"

namespace DeveloperConsole {

using namespace Data;
using namespace Data::Components;
using namespace Data::Messages;
using Shop = Data::Components::Shopping::Shop;

void addPoints(World& game, int amount) {
  auto* shop = game.TryGet<Shop>();
  if (!shop) return;
  const int64_t points = int64_t{shop->points.Get()} + amount;
  shop->points.Set(static_cast<int32_t>(std::clamp<int64_t>(points, INT32_MIN, INT32_MAX)));
  game.NotifyChanged<Shop>();
}

// What the levels up to there cost, and one point more.
bool addLevels(World& game, int count) {
  const auto players = game.GetEntities().With<PlayerComponent, ExperienceReceiver>().AsSet();
  if (players->Count() == 0) return true;
  const Entity player = players->GetEntities()[0];
  const auto& progress = player.Get<PlayerComponent>();
  auto& receiver = player.Get<ExperienceReceiver>();
  const double multiplier = receiver.multiplier.Get();
  float needed = 0;
  for (int64_t i = 0; i < int64_t{progress.level.Get()} + count - 1 && std::isfinite(needed); ++i)
    needed += static_cast<float>(receiver.firstLevel + i * receiver.delta) *
              static_cast<float>(std::pow(multiplier, static_cast<double>(i)));
  if (!std::isfinite(needed)) return false;
  receiver.accumulated.Add(needed - progress.experience + 1);
  return true;
}

void endRun(World& game, bool isWon) {
  auto& state = game.Get<WinState>();
  (isWon ? state.won : state.lost).Set(true);
  game.NotifyChanged<WinState>();
  game.Publish(GameSessionEndingMessage{CloseSessionFlags::Done});
}

namespace {

constexpr std::string_view BAD_AMOUNT = "Invalid amount input";

std::optional<int> amountOf(const Call& call) { return call.Has(0) ? Database::readInt(call.Word(0)) : 1; }

void points(const Call& call) {
  if (!call.game) return;
  const auto amount = amountOf(call);
  if (!amount) return call.LogError("{}", BAD_AMOUNT);
  addPoints(*call.game, *amount);
  call.Log("Points added: {}", *amount);
}

void levels(const Call& call) {
  if (!call.game) return;
  const auto amount = amountOf(call);
  if (!amount || *amount < 1) return call.LogError("{}", BAD_AMOUNT);
  if (!call.FindPlayer().Has<ExperienceReceiver>()) return;
  if (!addLevels(*call.game, *amount)) return call.LogError("{}", BAD_AMOUNT);
  call.Log("Levels added: {}", *amount);
}

void win(const Call& call) {
  if (!call.game) return;
  endRun(*call.game, true);
  call.Log("Level complete");
}

void lose(const Call& call) {
  if (!call.game) return;
  endRun(*call.game, false);
  call.Log("Level failed");
}

void killTeam(World& game, uint32_t team) {
  const auto units =
      game.GetEntities().With<UnitClass, TargetType>().Without<Dying, Disposing, PlayerComponent>().AsSet();
  for (const Entity unit : copyOf(units->GetEntities()))
    if (unit.Get<TargetType>().TeamValue() == team) unit.Set(Health{0});
}

void kill(const Call& call) {
  if (!call.game) return;
  const std::string& whom = call.Word(0);
  if (!call.Has(0) || whom == "-enemies") {
    killTeam(*call.game, TargetType::ENEMY);
    call.Log("All enemy units killed");
  } else if (whom == "-allies") {
    killTeam(*call.game, TargetType::PLAYER);
    call.Log("All ally units killed");
  } else if (const Entity player = call.FindPlayer(); whom == "-quib" && player && !player.Has<Dying>()) {
    player.Set(Health{0});
    call.Log("Quib killed");
  }
}

}  // namespace

std::unique_ptr<GameCommand> makeCheats() {
  return std::make_unique<GameCommand>(
      "cheats", "allows to activate cheats",
      Usage{"points [<int>]", "levels [<int>]", "kill [-quib|-enemies|-allies]", "win", "lose"},
      Ways{{"points", points}, {"levels", levels}, {"kill", kill}, {"win", win}, {"lose", lose}}, "");
}

}  // namespace DeveloperConsole
