#include "session/PlayerExplosion.h"

#include "data/DamageExtensions.h"
#include "data/Messages.h"
#include "data/Systems.h"
#include "engine/loop/Clock.h"

namespace Systems {

using namespace Data::Messages;

namespace {

// Skills that are ready would all fire at once. They get their turns, one a fixed step, and what would come ready
// meanwhile queues up behind them.
void giveSkillsTheirTurns(Entity player) {
  constexpr float step = Engine::Clock::fixedStep;
  struct Waiting {
    Entity skill;
    float left;  // seconds until it is ready
  };
  std::vector<Waiting> line;
  const auto skills = player.GetWorld()
                          ->GetEntities()
                          .With<Skill, Cooldown>()
                          .With<Owner>([player](const Owner& owner) { return owner.value == player; })
                          .Without<Disabled, Constructing, Stashed, Disposing>()
                          .AsSet();
  for (const Entity skill : skills->GetEntities()) {
    const bool isReady = !skill.IsEnabled<Cooling>();
    line.push_back({skill, isReady ? 0 : skill.Get<Cooldown>().value - skill.Get<Cooling>().time});
  }
  std::ranges::stable_sort(line, {}, &Waiting::left);
  if (line.empty() || line.front().left > 0) return;

  float turn = 0;
  for (const Waiting& next : line) {
    if (next.left > turn * step) return;
    // Half a step early, so that no rounding makes two of them ready at once.
    next.skill.Set(Cooling{next.skill.Get<Cooldown>().value - (++turn - 0.5f) * step});
  }
}

}  // namespace

void startExplosion(Entity player, const Explosive& explosive) {
  player.GetWorld()->Publish(StartingExplosionMessage{player});
  AddHealBridge<Explosive>(player);
  if (explosive.invulnerabilityTime > 0) player.Set(Ecs::Markable<float, Explosive>{explosive.invulnerabilityTime});
  player.Enable<Busy>();
}

void startLastExplosion(Entity player) { player.GetWorld()->Publish(StartingExplosionMessage{player}); }

void endExplosion(Entity player) {
  World& world = *player.GetWorld();
  world.Publish(FinishedMessage{player});
  player.Disable<Busy>();
  player.Enable<DropCollector>();
  giveSkillsTheirTurns(player);
  RemoveDamageBridge<Explosive>(player);
  using ShieldTime = Ecs::Markable<float, Explosive>;
  if (const auto* time = player.TryGet<ShieldTime>()) {
    world.Publish(CreateMessage<Fight::Statuses::Shield>{
        .source = player, .target = player, .time = time->value, .behaviour = StatusBehaviour::Sum});
    player.Remove<ShieldTime>();
  }
}

}  // namespace Systems
