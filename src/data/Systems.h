#pragma once
// What the header of a system begins with.

#include "data/CoreComponents.h"
#include "ecs/RecordManager.h"
#include "ecs/System.h"

namespace Systems {

using namespace Data;
using namespace Data::Components;
using namespace Norvec;

}  // namespace Systems
