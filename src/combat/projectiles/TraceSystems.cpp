#include "combat/projectiles/TraceSystems.h"

#include "assets/EntityFacade.h"
#include "combat/knocks/KnockSystems.h"
#include "core/RunRandom.h"
#include "data/EntityExtensions.h"

namespace Systems {

using glm::vec2;

namespace {

// Leaves the effects of one step ahead of the mover, on the way it is going. `last` is where it stood a step ago,
// `next` how far it still is to the next effect.
template <class Setup>
void leaveEffects(const Assets::TraceData& trace, Entity mover, Num2& last, Num& next, const Setup& setup) {
  // All effects of a step lie equally far off the line.
  vec2 offset{0};
  if (const float spread = trace.spawnDiapason; spread > 0)
    offset = Core::runRandom().Next(vec2(-spread), vec2(spread)) * trace.width.Get();
  const vec2 place = mover.Get<Position>().value, way = place - last.Get();
  const float length = glm::length(way);
  last.Set(place);
  if (length <= 0) return;
  const float step = trace.spawnStep > 0 ? trace.spawnStep.Get() : length;
  float distance = next;
  for (; distance <= length; distance += step) {
    const Entity effect = DataAccess::EntityFacade::GetEffect(*mover.GetWorld(), trace.effectLink);
    effect.Set(mover.Get<Source>());
    effect.Set(Position::Of(place + offset + way / length * distance));
    effect.Set(Lifetime{trace.effectTime.Get()});
    effect.Set(Expiring{});
    setup(effect);
  }
  next.Set(distance - length);
}

// The particle shoves and hurts whom it touches.
void arm(Entity particle, const ShockWaveData& wave, CreatedBy createdBy) {
  particle.Set(createdBy);
  particle.Set(wave.targetType);
  particle.Set(PushForce{wave.damage, wave.damageType, wave.damagePeriod});
  particle.Set(Radius{wave.waveSettings.effectRadius});
  const Entity knocker = particle.GetWorld()->CreateEntity();
  knocker.Set(Owner{particle});
  knocker.SetDisabled(wave.knockbackData);
  Mark<KnockingAround>(knocker);
  particle.Set<KnockingAround>();
}

}  // namespace

void TraceParticlesSystem::Update(float, Entity shot) {
  Trace& trace = shot.Get<Trace>();
  const auto* creator = shot.TryGet<CreatedBy>();
  leaveEffects(trace.data, shot, trace.lastSpamPos, trace.next, [creator](Entity effect) {
    if (creator) effect.Set(*creator);
  });
}

void WaveParticlesSpawnSystem::Update(float, Entity wave) {
  ShockWaveData& data = wave.Get<ShockWaveData>();
  leaveEffects(data.waveSettings.traceData, wave, data.lastSpamPos, data.next,
               [&](Entity particle) { arm(particle, data, wave.Get<CreatedBy>()); });
}

}  // namespace Systems
