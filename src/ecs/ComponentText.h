#pragma once
// What an entity is made of, for whoever reads the log.

#include <string>

#include "ecs/Entity.h"

namespace Norvec {

// Each component with a line for each field, those included that are switched off.
std::string describeComponents(Entity entity);

}  // namespace Norvec
