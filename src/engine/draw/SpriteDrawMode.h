#pragma once
// How a sprite fills a size that isn't its own: stretched, stretched but for its borders, or repeated.

#include "engine/Enum.h"

namespace Engine {

ENUM(SpriteDrawMode, Simple, Sliced, Tiled)

}  // namespace Engine
