#pragma once
// The faces of units, as the display, the choice of a level and the results show them.

#include "database/Tables.h"
#include "engine/draw/Sprite.h"

namespace Hud {

// None: it is a secret whose. A placeholder stands for that, and for classes without a face.
const Engine::Sprite* portraitOf(const Database::Unit* unit);

}  // namespace Hud
