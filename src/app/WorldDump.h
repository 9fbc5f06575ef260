#pragma once
// Entities and their components as JSON: for dumps, for the conditions of scripts, and for whoever steps through the
// program.

#include <nlohmann/json_fwd.hpp>

#include "ecs/World.h"

namespace App {

// Everything in a world. The world's own components come first.
nlohmann::ordered_json dump(const Norvec::World& world);
// One component of an entity that has it. The world's own belong to the entity 0.
nlohmann::ordered_json valueOf(const Norvec::World& world, const Norvec::ComponentType& type, int entityId);

// Shows an entity's components in the debugger: `call App::print(unit)`.
void print(Norvec::Entity entity);

}  // namespace App
