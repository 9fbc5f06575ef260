#pragma once
// Shows sprites on the interface as they stand in the world: in their own size, hung up by their pivots.

#include "engine/canvas/Image.h"

namespace Core::ImageExtensions {

// Gives the image's rectangle the size and the pivot of the sprite.
void ApplyPivots(const Engine::Image& image, const Engine::Sprite& sprite);

}  // namespace Core::ImageExtensions
