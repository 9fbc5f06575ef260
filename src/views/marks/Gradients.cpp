/*
 * Decides which colour lies over a unit and writes it to the sprite. The unit's Gradient is the
 * one on show, and CoveredGradients is a stack of those waiting beneath. Each run first turns the
 * statuses' messages into tints, then ends what is over and sets map and strength for each unit.
 * DamageHitSystem puts flashes on top of the same stack.
 */
#include "views/marks/Gradients.h"

#include "assets/ContainerManager.h"
#include "data/EntityExtensions.h"

namespace Systems {
namespace {

constexpr float FLASH_TIME = 0.3f;          // seconds
constexpr float STRONG_FLASH_INTERVAL = 3;  // seconds at least; flashes in between are paler
constexpr float TINT_SPEED = 4;             // pulses twice a second

using StrongFlash = Ecs::Markable<float, Gradient>;  // when the unit's last one began

const Engine::Texture* mapOf(Entity unit, const Gradient& gradient) {
  const auto name = [&]() -> std::string_view {
    switch (gradient.tex) {
      case GradientTex::Haste:
        return "gradient-map";
      case GradientTex::Shield:
        return "gradient-map2";
      case GradientTex::Slow:
        return "frozen-gradient-map";
      case GradientTex::GetHit: {
        // Both times come from the same value in DamageHitSystem, so comparing them exactly tells
        // a strong flash from a pale one.
        const auto* strong = unit.TryGet<StrongFlash>();
        return strong && strong->value == gradient.startTime ? "gethit-gradient-map3" : "gethit-gradient-map";
      }
      default:
        return "gradient-map1";
    }
  };
  return DataAccess::AssetContainers::ContainerManager::Gradients().TryGetValue(name());
}

// From 0 to 1 and back, over and over.
float strengthOf(const Gradient& gradient, float now) {
  // At speed 4 the turn is 1 after 0.25 seconds, which is full strength, and wraps to 0 after 0.5.
  // A start that lies ahead counts as 0.
  const float turn = std::fmod(std::max(gradient.speed * (now - gradient.startTime), 0.f), 2.f);
  return (1 - std::abs(turn - 1)) * gradient.threshold;
}

bool isOver(const Gradient& gradient, float now) {
  // Asked first because a flash has no source, and would otherwise be over at once.
  if (gradient.tex == GradientTex::GetHit) return now - gradient.startTime >= FLASH_TIME;
  return !gradient.source.IsAlive() || gradient.source.Has<Disposing>();
}

void cover(Entity unit, const Gradient& gradient) {
  if (!unit.Has<CoveredGradients>()) unit.Set(CoveredGradients{});
  unit.Get<CoveredGradients>().gradients.push_back(gradient);
}

}  // namespace

GradientShaderSystem::GradientShaderSystem(World& world)
    : AEntitySetSystem(world),
      _time(world.Get<TimeComponent>()),
      _asking(world.GetEntities().With<Messages::StartGradientMessage>().SharedSet()) {}

void GradientShaderSystem::Init() {
  // Without this, the last strength would stay on the picture when the unit loses its Gradient.
  _ended = Set->EntityRemoved.Subscribe([](Entity unit) {
    const auto* picture = unit.TryGet<SceneRef<Engine::SpriteRenderer>>();
    if (picture && picture->component) picture->component->gradientAmount = 0;
  });
}

void GradientShaderSystem::Run(float dt) {
  // Works on a copy, as Tint removes the very message that keeps a status in the set.
  for (const Entity status : copyOf(_asking.GetEntities())) Tint(status);
  AEntitySetSystem::Run(dt);
}

void GradientShaderSystem::Tint(Entity status) const {
  const auto message = status.Get<Messages::StartGradientMessage>();
  status.Remove<Messages::StartGradientMessage>();
  const Entity unit = GetOrDefault<Owner>(status).value;
  if (!unit.IsAlive() || unit.Has<Dying>() || unit.Has<Disposing>()) return;
  const Gradient tint{status, message.gradientTex, message.startTime, 1, TINT_SPEED};
  // A status has one tint at most, so its waiting one goes before a new one is placed.
  if (auto* covered = unit.TryGet<CoveredGradients>())
    std::erase_if(covered->gradients, [&](const Gradient& old) { return old.source == tint.source; });
  const bool isShown = unit.IsEnabled<Gradient>() && unit.Get<Gradient>().source == tint.source;
  // None asks for the end of a tint. A covered one is already erased above; one on show makes way
  // for the next.
  if (tint.tex == GradientTex::None) return isShown ? Uncover(unit) : void();
  if (isShown || !unit.IsEnabled<Gradient>()) return unit.Set(tint);
  const Gradient shown = unit.Get<Gradient>();
  const bool isFlashing = shown.tex == GradientTex::GetHit;
  // A running flash stays on top and the new tint waits; otherwise the tint shown so far waits.
  cover(unit, isFlashing ? tint : shown);
  if (!isFlashing) unit.Set(tint);
}

void GradientShaderSystem::Uncover(Entity unit) const {
  auto* covered = unit.TryGet<CoveredGradients>();
  while (covered && !covered->gradients.empty()) {
    Gradient last = covered->gradients.back();
    covered->gradients.pop_back();
    if (isOver(last, _time.time)) continue;
    // Starts its pulse anew, so that it fades in from 0 rather than jumping to some strength.
    last.startTime = _time.time;
    return unit.Set(last);
  }
  unit.Remove<Gradient>();
}

void GradientShaderSystem::Update(float, Entity unit) {
  if (isOver(unit.Get<Gradient>(), _time.time)) Uncover(unit);
  // Uncover may have removed the Gradient or put another in its place, so it is looked up again.
  if (!unit.Has<Gradient>()) return;
  const Gradient& gradient = unit.Get<Gradient>();
  Engine::SpriteRenderer* picture = unit.Get<SceneRef<Engine::SpriteRenderer>>().component.Get();
  const Engine::Texture* map = mapOf(unit, gradient);
  if (!picture || !map) return;
  picture->gradientMap = map;
  picture->gradientAmount = strengthOf(gradient, _time.time);
}

DamageHitSystem::DamageHitSystem(World& world) : AEntitySetSystem(world), _time(world.Get<TimeComponent>()) {}

void DamageHitSystem::Update(float, Entity unit) {
  const float now = _time.time;
  if (unit.IsEnabled<Gradient>()) {
    const Gradient shown = unit.Get<Gradient>();
    if (shown.tex == GradientTex::GetHit) return;
    cover(unit, shown);
  }
  const auto* strong = unit.TryGet<StrongFlash>();
  // Hits at 0, 1 and 3.2 seconds give a strong, a pale and a strong flash.
  if (!strong || now - strong->value >= STRONG_FLASH_INTERVAL) unit.Set(StrongFlash{now});
  // This speed makes exactly one pulse: full after 0.15 seconds, back at 0 after 0.3, when isOver
  // ends it.
  unit.Set(Gradient{{}, GradientTex::GetHit, now, 1, 2 / FLASH_TIME});
}

}  // namespace Systems
