#include "session/PlayerExplosion.h"

#include "assets/Statuses.h"
#include "combat/TimerSystems.h"
#include "combat/knocks/Explosion.h"
#include "data/DamageExtensions.h"
#include "data/Messages.h"
#include "data/SharedStates.h"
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
    line.push_back({skill, isReady ? 0 : pauseOf(skill.Get<Cooldown>()) - skill.Get<Cooling>().time});
  }
  std::ranges::stable_sort(line, {}, &Waiting::left);
  if (line.empty() || line.front().left > 0) return;

  float turn = 0;
  for (const Waiting& next : line) {
    if (next.left > turn * step) return;
    // Half a step early, so that no rounding makes two of them ready at once.
    next.skill.Set(Cooling{pauseOf(next.skill.Get<Cooldown>()) - (++turn - 0.5f) * step});
  }
}

// Attacks that have begun and wait for their moment, and what delays those that repeat others.
void forEachPendingAttack(Entity player, const std::function<void(Entity container)>& action) {
  const auto ofPlayer = [player] {
    return player.GetWorld()
        ->GetEntities()
        .With<Source>([player](const Source& source) { return source.value == player; })
        .Without<Disposing>();
  };
  ofPlayer()
      .With<WaitingInteraction>()
      .With<PayloadContainer>([](const PayloadContainer& container) { return container.host.Has<ActiveSkill>(); })
      .ForEach(action);
  ofPlayer().With<Ecs::Markable<EntityLink, PayloadContainer>>().ForEach(action);
}

}  // namespace

void startExplosion(Entity player, const Explosive& explosive) {
  const Knockback knock{explosive.knockbackSpeed.Get(), explosive.knockbackAcceleration.Get(),
                        std::numeric_limits<float>::max()};
  const Entity creator = player.GetWorld()->Get<MetaCreators>().eExplosion;
  InitializeExplosion(
      player, creator, {.damageAmount = explosive.damage, .radius = explosive.radius, .knockback = knock},
      [&](Entity hold) { forEachPendingAttack(player, [&](Entity container) { container.Set(Payload{hold}); }); });
  AddHealBridge<Explosive>(player);
  if (explosive.invulnerabilityTime > 0) player.Set(Ecs::Markable<float, Explosive>{explosive.invulnerabilityTime});
  hold<Busy>(player, player);
}

void startLastExplosion(Entity player) {
  constexpr float DAMAGE = 200, RADIUS = 250;
  forEachPendingAttack(player, [](Entity container) { container.Set<Disposing>(); });
  InitializeExplosion(player, player.GetWorld()->Get<MetaCreators>().eExplosion,
                      {.damageAmount = DAMAGE, .radius = RADIUS});
}

void endExplosion(Entity player) {
  World& world = *player.GetWorld();
  world.Publish(FinishedMessage{player});
  letGo<Busy>(player, player);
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
