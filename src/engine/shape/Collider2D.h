#pragma once
// Flat shapes of scene objects in the plane of their x and y: what the pointer meets in the interface, and the
// obstacles of a map, which lie in the plane of the map. Like the bodies of Collider.h they only answer questions.

#include <span>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/scene/Transform.h"
#include "engine/shape/Area.h"
#include "engine/shape/Grid.h"

namespace Engine {

class Collider2D : public Component, private Transform::Watcher, private Grid::Entry {
 public:
  // In the object's own space. Where an odd number of outlines surround a point, the shape is filled.
  virtual std::vector<Outline> GetOutlines() const = 0;
  const Area& GetArea() const;  // in the world's x and y
  glm::vec2 GetOffset() const { return offset; }
  void SetOffset(glm::vec2 value) {
    offset = value;
    OnMoved();
  }

  void OnEnable() override;
  void OnDisable() override;

 protected:
  void OnMoved() override;  // also to be called when the shape changes
  glm::vec2 offset{0};

 private:
  friend struct ColliderIndex2D;
  mutable Area _area;
  mutable bool _isAreaStale = true;
  bool _isListStale = true;

  EDITOR(Collider2D, Component, offset)
};

class BoxCollider2D : public Collider2D {
 public:
  std::vector<Outline> GetOutlines() const override;
  glm::vec2 GetSize() const { return size; }
  void SetSize(glm::vec2 value) {
    size = value;
    OnMoved();
  }

 private:
  glm::vec2 size{1};
  EDITOR(BoxCollider2D, Collider2D, size)
};

class PolygonCollider2D : public Collider2D {
 public:
  std::vector<Outline> GetOutlines() const override;
  void SetPaths(std::vector<Outline> value) {
    paths = std::move(value);
    OnMoved();
  }

 private:
  std::vector<Outline> paths;
  EDITOR(PolygonCollider2D, Collider2D, paths)
};

namespace Colliders2D {

// The colliders at a point, those nearest to the viewer (smallest z) first; returns their number.
int at(glm::vec2 point, uint32_t mask, std::span<Collider2D*> found);
// The first collider on a way; none when it is free.
Collider2D* onWay(glm::vec2 from, glm::vec2 to, uint32_t mask, glm::vec2& hit);

}  // namespace Colliders2D
}  // namespace Engine
