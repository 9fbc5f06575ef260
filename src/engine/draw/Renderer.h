#pragma once
// Anything in a scene that cameras see. What is enabled is drawn, the farthest first: what counts is how deep the
// object's own place lies along the camera's view. At equal depth, what was created first is drawn first.

#include <span>

#include "engine/draw/Painter.h"
#include "engine/scene/Component.h"

namespace Engine {

// A box along the axes of the world.
struct Bounds {
  glm::vec3 low{0}, high{0};

  glm::vec3 GetCenter() const { return (low + high) * 0.5f; }
  glm::vec3 GetExtents() const { return (high - low) * 0.5f; }
  // Of a flat area (left, bottom, width, height) that stands somewhere in the world.
  static Bounds Of(const glm::vec4& area, const glm::mat4& place);
};

class Renderer : public Component {
 public:
  Masking masking = Masking::Ignored;
  int order = 0;  // what has a lower one is drawn before, however near it stands
  // Scenery hides what lies behind it. Only what stays in sight is drawn after it all the same.
  bool isScenery = false;
  bool staysInSight = false;

  virtual Bounds GetBounds() const = 0;
  // The painter's view leads from the world to the camera's picture.
  virtual void Draw(Painter& painter) const = 0;

  void OnEnable() override;
  void OnDisable() override;
  static std::span<Renderer* const> GetEnabled();  // in no particular order

 private:
  size_t _place = 0;  // among the enabled

  EDITOR(Renderer, Component, masking, order, isScenery, staysInSight)
};

}  // namespace Engine
