#include "engine/shape/Collider2D.h"

#include <glm/geometric.hpp>

namespace Engine {

// All enabled colliders by their place. Those that moved are sorted in again when somebody asks.
struct ColliderIndex2D {
  Grid grid;
  std::vector<Collider2D*> stale;

  static ColliderIndex2D& Get() {
    static ColliderIndex2D index;
    return index;
  }

  // Calls test(collider) for the colliders of those layers near a way.
  template <class Test>
  void Walk(glm::vec2 from, glm::vec2 to, uint32_t mask, Test test) {
    for (Collider2D* collider : stale) {
      collider->_isListStale = false;
      glm::vec2 min(0), max(0);
      bool isFirst = true;
      for (const Outline& outline : collider->GetArea().GetOutlines())
        for (const glm::vec2& point : outline) {
          min = isFirst ? point : glm::min(min, point);
          max = isFirst ? point : glm::max(max, point);
          isFirst = false;
        }
      grid.Put(*collider, min, max);
    }
    stale.clear();
    grid.Walk(from, to, {}, [&](Grid::Entry& entry) {
      auto& collider = static_cast<Collider2D&>(entry);
      if (mask >> collider.GetObject().layer & 1) test(collider);
    });
  }
};

const Area& Collider2D::GetArea() const {
  if (!_isAreaStale) return _area;
  std::vector<Outline> outlines = GetOutlines();
  for (Outline& outline : outlines)
    for (glm::vec2& point : outline) point = GetTransform().ToWorld({point, 0});
  _area = Area(outlines);
  _isAreaStale = !IsActiveAndEnabled();  // nobody tells a sleeping one that it moved
  return _area;
}

void Collider2D::OnEnable() {
  GetTransform().Watch(*this);
  _isAreaStale = _isListStale = true;
  ColliderIndex2D::Get().stale.push_back(this);
}

void Collider2D::OnDisable() {
  GetTransform().Unwatch(*this);
  ColliderIndex2D::Get().grid.Remove(*this);
  if (_isListStale) std::erase(ColliderIndex2D::Get().stale, this);
  _isAreaStale = _isListStale = true;
}

void Collider2D::OnMoved() {
  _isAreaStale = true;
  if (_isListStale) return;
  _isListStale = true;
  ColliderIndex2D::Get().stale.push_back(this);
}

std::vector<Outline> BoxCollider2D::GetOutlines() const {
  const glm::vec2 half = size / 2.f;
  return {
      {offset + half, {offset.x - half.x, offset.y + half.y}, offset - half, {offset.x + half.x, offset.y - half.y}}};
}

std::vector<Outline> PolygonCollider2D::GetOutlines() const {
  std::vector<Outline> outlines = paths;
  for (Outline& outline : outlines)
    for (glm::vec2& point : outline) point += offset;
  return outlines;
}

int Colliders2D::at(glm::vec2 point, uint32_t mask, std::span<Collider2D*> found) {
  size_t count = 0;
  const auto depth = [](const Collider2D* collider) { return collider->GetTransform().GetPosition().z; };
  ColliderIndex2D::Get().Walk(point, point, mask, [&](Collider2D& collider) {
    if (!collider.GetArea().Contains(point)) return;
    // Equally near ones stand in the order of their creation.
    size_t place = count;
    while (place > 0 && std::pair(depth(found[place - 1]), found[place - 1]->GetSerial()) >
                            std::pair(depth(&collider), collider.GetSerial()))
      --place;
    if (place == found.size()) return;
    if (count < found.size()) ++count;
    std::move_backward(found.begin() + place, found.begin() + count - 1, found.begin() + count);
    found[place] = &collider;
  });
  return static_cast<int>(count);
}

Collider2D* Colliders2D::onWay(glm::vec2 from, glm::vec2 to, uint32_t mask, glm::vec2& hit) {
  Collider2D* first = nullptr;
  float nearest = 0;
  ColliderIndex2D::Get().Walk(from, to, mask, [&](Collider2D& collider) {
    glm::vec2 point;
    if (!collider.GetArea().Meets(from, to, point)) return;
    const float distance = glm::distance(from, point);
    if (first && distance >= nearest) return;
    first = &collider;
    nearest = distance;
    hit = point;
  });
  return first;
}

}  // namespace Engine
