#pragma once
// What moving things leave on their way, at even distances however fast they are: the trails of projectiles and of
// charging units, and the particles of shock waves, which push and hurt those they reach.

#include "data/Interactions.h"
#include "data/Movement.h"
#include "data/Projectiles.h"
#include "data/Skills.h"
#include "data/Systems.h"

namespace Data::Components::Fight::ActiveSkills::Skills {
// One wave on its way.
struct ShockWaveData {
  ShockWave waveSettings;
  Num damage;
  UnmanagedEnum<DamageType> damageType;
  Num damagePeriod;
  Fight::Attacks::Knockback knockbackData;
  TargetType targetType;
  Num2 lastSpamPos;
  Num next;
};
}  // namespace Data::Components::Fight::ActiveSkills::Skills

namespace Systems {

struct TraceParticlesSystem final : AEntitySetSystem {
  using Query = Filters<With<Trace, Position, Source>, Without<WaitingInteraction, Payload, Disposing>>;
  using AEntitySetSystem::AEntitySetSystem;
  void Update(float, Entity shot) override;
};

// Mechanic::ShockWave
struct WaveParticlesSpawnSystem final : AEntitySetSystem {
  using Query =
      Filters<With<Source, Position, CreatedBy, ShockWaveData>, Without<Payload, WaitingInteraction, Disposing>>;
  using AEntitySetSystem::AEntitySetSystem;
  void Update(float, Entity wave) override;
};

}  // namespace Systems
