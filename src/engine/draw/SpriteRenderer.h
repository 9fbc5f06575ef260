#pragma once
// Shows a sprite in the world, its pivot at the object's place. Set what it shows at any time; the next frame follows.

#include "engine/draw/Renderer.h"

namespace Engine {

class SpriteRenderer : public Renderer {
 public:
  const Sprite* sprite = nullptr;
  glm::vec4 colour{1};
  bool flipX = false;
  bool flipY = false;
  SpriteDrawMode drawMode = SpriteDrawMode::Simple;
  glm::vec2 size{0};  // when sliced or tiled; 0: the sprite's own
  // Colours the sprite by its brightness; see Painter.h.
  const Texture* gradientMap = nullptr;
  float gradientAmount = 0;

  glm::vec2 GetSize() const;
  Bounds GetBounds() const override;
  void Draw(Painter& painter) const override;

  EDITOR(SpriteRenderer, Renderer, sprite, colour, flipX, flipY, drawMode, size, gradientMap, gradientAmount)
};

// Its sprite is a hole, or a cover, for renderers whose `masking` says so. Nothing of it is seen itself.
class SpriteMask : public Component {
 public:
  const Sprite* sprite = nullptr;

  void OnEnable() override;
  void OnDisable() override;
  static std::span<SpriteMask* const> GetEnabled();

  EDITOR(SpriteMask, Component, sprite)
};

}  // namespace Engine
