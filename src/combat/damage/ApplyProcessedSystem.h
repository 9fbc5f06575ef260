#pragma once
// The moment of a step from which passive skills leave a new payload alone.

#include "data/Skills.h"
#include "data/Systems.h"

namespace Systems {

struct ApplyProcessedSystem final : AEntitySetSystem {
  using Query =
      Filters<With<AcceptsModifications>, WithEither<Payload, PayloadContainer>, Without<Processed, Disposing>>;
  using AEntitySetSystem::AEntitySetSystem;
  void Update(float, Entity payload) override { payload.Set<Processed>(); }
};

}  // namespace Systems
