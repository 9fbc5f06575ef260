#pragma once
// Bodies of scene objects in the world (units, pickups), and questions about which of them touch something. Nothing
// collides by itself. A body is where its object is at the moment of the question; only enabled colliders of active
// objects are found, in an order that means nothing.
//
//   std::array<Collider*, 32> drops;
//   const int count = Colliders::inSphere(centre, 20, Layers::mask("Drop"), drops);

#include <span>

#include "engine/scene/Component.h"
#include "engine/scene/Transform.h"
#include "engine/shape/Grid.h"

namespace Engine {

// A box with rounded edges: a sphere when it has no size, a capsule when it has one in a single direction.
struct Solid {
  glm::vec3 centre;
  glm::quat rotation{1, 0, 0, 0};
  glm::vec3 halfSize{0};
  float radius = 0;

  float DistanceTo(const glm::vec3& point) const;  // from its surface, 0 or less inside
  glm::vec3 Reach() const;                         // half the size of the upright box around it
};
bool touch(const Solid& a, const Solid& b);

class Collider : public Component, private Transform::Watcher, private Grid::Entry {
 public:
  const Solid& GetSolid() const;  // in the world

  void OnEnable() override;
  void OnDisable() override;

 protected:
  virtual Solid Describe() const = 0;
  void OnMoved() override;  // also to be called when the shape changes

 private:
  friend struct ColliderIndex;
  mutable Solid _solid;
  mutable bool _isStale = true;

  EDITOR(Collider, Component)
};

class SphereCollider : public Collider {
 public:
  float GetRadius() const { return radius; }
  void SetRadius(float value) {
    radius = value;
    OnMoved();
  }

 private:
  Solid Describe() const override;
  glm::vec3 center{0};
  float radius = 0.5f;

  EDITOR(SphereCollider, Collider, center, radius)
};

// Stands upright in its object.
class CapsuleCollider : public Collider {
 public:
  float GetRadius() const { return radius; }
  float GetHeight() const { return height; }
  void SetRadius(float value) {
    radius = value;
    OnMoved();
  }
  void SetHeight(float value) {
    height = value;
    OnMoved();
  }

 private:
  Solid Describe() const override;
  glm::vec3 center{0};
  float radius = 0.5f;
  float height = 1;  // with both round ends

  EDITOR(CapsuleCollider, Collider, center, radius, height)
};

struct ColliderHit {
  Collider* collider;
  glm::vec3 point;  // where its surface was met; where the way begins, if that is inside
  float distance;   // along the way
};

// Each fills the buffer as far as it goes and returns the number of results. Masks are those of Layers.h.
namespace Colliders {

int inSphere(const glm::vec3& centre, float radius, uint32_t mask, std::span<Collider*> found);
int inBox(const glm::vec3& centre, const glm::vec3& halfSize, const glm::quat& rotation, uint32_t mask,
          std::span<Collider*> found);
// What a sphere on its way would touch; a radius of 0 makes it a ray.
int onWay(const glm::vec3& from, const glm::vec3& direction, float radius, float distance, uint32_t mask,
          std::span<ColliderHit> hits);

}  // namespace Colliders
}  // namespace Engine
