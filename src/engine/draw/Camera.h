#pragma once
// Looks at the world along its own z axis, without perspective, and draws what it sees to the screen or into a picture
// of its own. Points on screens count pixels from the lower left, points in viewports parts of the picture's width and
// height; their z is how deep they lie along the view.

#include <memory>

#include "engine/draw/Painter.h"
#include "engine/draw/RenderTexture.h"
#include "engine/scene/Component.h"
#include "engine/scene/Layers.h"

namespace Engine {

class Camera : public Component {
 public:
  float orthographicSize = 180;    // half the height of what it sees, in the world's units
  glm::vec4 viewport{0, 0, 1, 1};  // the part of the screen it fills: left, bottom, width, height
  LayerMask hiddenLayers;
  bool clears = true;  // or else draws over what is there
  glm::vec4 background{0, 0, 0, 1};
  int order = 0;              // cameras with a lower one draw first
  glm::ivec2 textureSize{0};  // draws into a picture of that size; 0: to the screen

  // The first enabled camera that draws to the screen; none without one.
  static Camera* GetMain();
  static std::span<Camera* const> GetEnabled();  // in the order in which they draw

  glm::vec3 WorldToViewport(const glm::vec3& point) const;
  glm::vec3 ViewportToWorld(const glm::vec3& point) const;
  glm::vec3 ViewportToScreen(const glm::vec3& point) const;
  glm::vec3 ScreenToViewport(const glm::vec3& point) const;
  glm::vec3 WorldToScreen(const glm::vec3& point) const { return ViewportToScreen(WorldToViewport(point)); }
  glm::vec3 ScreenToWorld(const glm::vec3& point) const { return ViewportToWorld(ScreenToViewport(point)); }

  glm::ivec2 GetPixelSize() const;  // of its picture
  float GetAspect() const;          // width to height
  // What it drew last; nothing while it draws to the screen or has not drawn yet.
  const RenderTexture* GetTexture() const { return _texture.get(); }

  void Draw(Painter& painter, const RenderTexture& screen);

  void OnEnable() override;
  void OnDisable() override;

  EDITOR(Camera, Component, orthographicSize, viewport, hiddenLayers, clears, background, order, textureSize)

 private:
  glm::mat4 GetView() const;  // from the world to -1..1, depth kept
  void SetTarget(Painter& painter, const RenderTexture& screen);

  std::unique_ptr<RenderTexture> _texture;
};

}  // namespace Engine
