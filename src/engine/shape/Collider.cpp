#include "engine/shape/Collider.h"

#include <glm/geometric.hpp>

namespace Engine {

// All enabled colliders by their place on the ground. Those that moved are sorted in again when somebody asks for their
// layer: units move all the time, and are hardly ever asked for.
struct ColliderIndex {
  Grid grid;
  std::vector<Collider*> stale;

  static ColliderIndex& Get() {
    static ColliderIndex index;
    return index;
  }

  void Refresh(uint32_t mask) {
    std::erase_if(stale, [&](Collider* collider) {
      if (!IsOn(*collider, mask)) return false;
      collider->_isStale = false;
      const Solid& solid = collider->_solid = collider->Describe();
      const glm::vec2 centre = Flat(solid.centre), reach = Flat(solid.Reach());
      grid.Put(*collider, centre - reach, centre + reach);
      return true;
    });
  }

  // Calls test(collider) for the colliders of those layers near the way of a body.
  template <class Test>
  void Walk(const glm::vec3& from, const glm::vec3& to, const glm::vec3& reach, uint32_t mask, Test test) {
    Refresh(mask);
    grid.Walk(Flat(from), Flat(to), Flat(reach), [&](Grid::Entry& entry) {
      auto& collider = static_cast<Collider&>(entry);
      if (IsOn(collider, mask)) test(collider);
    });
  }

  static bool IsOn(const Collider& collider, uint32_t mask) { return mask >> collider.GetObject().layer & 1; }
  static glm::vec2 Flat(const glm::vec3& point) { return {point.x, point.z}; }
};

namespace {

constexpr float TOUCH = 1e-3f;  // nearer than this counts as touching, for ways

// Whether a segment comes as near to the box as this. Its middle most often tells: no other point of the segment is
// nearer than that by more than half the length. Else the nearest point is looked for, since the distance is convex
// along the segment.
bool comesNear(const Solid& box, const glm::vec3& from, const glm::vec3& to, float distance) {
  const float middle = box.DistanceTo((from + to) / 2.f);
  if (middle <= distance) return true;
  if (middle > distance + glm::distance(from, to) / 2 + TOUCH) return false;
  float low = 0, high = 1;
  for (int i = 0; i < 32; ++i) {
    const float a = low + (high - low) / 3, b = high - (high - low) / 3;
    const float atA = box.DistanceTo(glm::mix(from, to, a)), atB = box.DistanceTo(glm::mix(from, to, b));
    if (std::min(atA, atB) <= distance) return true;
    (atA < atB ? high : low) = atA < atB ? b : a;
  }
  return false;
}

int dimensions(const glm::vec3& halfSize) { return (halfSize.x > 0) + (halfSize.y > 0) + (halfSize.z > 0); }

}  // namespace

float Solid::DistanceTo(const glm::vec3& point) const {
  const glm::vec3 local = glm::conjugate(rotation) * (point - centre);
  return glm::length(local - glm::clamp(local, -halfSize, halfSize)) - radius;
}

glm::vec3 Solid::Reach() const {
  const glm::mat3 axes = glm::mat3_cast(rotation);
  return glm::abs(axes[0]) * halfSize.x + glm::abs(axes[1]) * halfSize.y + glm::abs(axes[2]) * halfSize.z + radius;
}

bool touch(const Solid& a, const Solid& b) {
  if (dimensions(a.halfSize) > dimensions(b.halfSize)) return touch(b, a);
  if (dimensions(a.halfSize) == 0) return b.DistanceTo(a.centre) <= a.radius;
  if (dimensions(a.halfSize) == 1) {
    const glm::vec3 arm = a.rotation * a.halfSize;
    return comesNear(b, a.centre - arm, a.centre + arm, a.radius);
  }
  // Two boxes are apart when one of these directions parts them.
  const glm::mat3 axesA = glm::mat3_cast(a.rotation), axesB = glm::mat3_cast(b.rotation);
  const auto parts = [&](const glm::vec3& axis) {
    const float length = glm::length(axis);
    if (length < 1e-4f) return false;
    float reach = (a.radius + b.radius) * length;
    for (int i = 0; i < 3; ++i)
      reach += a.halfSize[i] * std::abs(glm::dot(axesA[i], axis)) + b.halfSize[i] * std::abs(glm::dot(axesB[i], axis));
    return std::abs(glm::dot(b.centre - a.centre, axis)) > reach;
  };
  for (int i = 0; i < 3; ++i) {
    if (parts(axesA[i]) || parts(axesB[i])) return false;
    for (int j = 0; j < 3; ++j)
      if (parts(glm::cross(axesA[i], axesB[j]))) return false;
  }
  return true;
}

const Solid& Collider::GetSolid() const {
  if (!_isStale) return _solid;
  return _solid = Describe();
}

void Collider::OnEnable() {
  GetTransform().Watch(*this);
  _isStale = true;
  ColliderIndex::Get().stale.push_back(this);
}

void Collider::OnDisable() {
  GetTransform().Unwatch(*this);
  ColliderIndex::Get().grid.Remove(*this);
  if (_isStale) std::erase(ColliderIndex::Get().stale, this);
  _isStale = true;
}

void Collider::OnMoved() {
  if (_isStale) return;
  _isStale = true;
  ColliderIndex::Get().stale.push_back(this);
}

Solid SphereCollider::Describe() const {
  const glm::vec3 scale = glm::abs(GetTransform().GetLossyScale());
  return {GetTransform().ToWorld(center), {1, 0, 0, 0}, {}, radius * std::max({scale.x, scale.y, scale.z})};
}

Solid CapsuleCollider::Describe() const {
  const glm::vec3 scale = glm::abs(GetTransform().GetLossyScale());
  const float round = radius * std::max(scale.x, scale.z);
  return {GetTransform().ToWorld(center),
          GetTransform().GetRotation(),
          {0, std::max(0.f, height * scale.y / 2 - round), 0},
          round};
}

namespace {

int inSolid(const Solid& body, uint32_t mask, std::span<Collider*> found) {
  size_t count = 0;
  ColliderIndex::Get().Walk(body.centre, body.centre, body.Reach(), mask, [&](Collider& collider) {
    if (count < found.size() && touch(body, collider.GetSolid())) found[count++] = &collider;
  });
  return static_cast<int>(count);
}

// How far a sphere gets before it touches the body; more than the distance when it passes.
float wayTo(const Solid& body, const glm::vec3& from, const glm::vec3& direction, float radius, float distance) {
  float way = 0;
  // Each step is as long as the gap, so it can't miss. Those that still creep along the surface after so many pass it.
  for (int step = 0; step < 64 && way <= distance; ++step) {
    const float gap = body.DistanceTo(from + direction * way) - radius;
    if (gap <= TOUCH) return way;
    way += gap;
  }
  return std::numeric_limits<float>::infinity();
}

}  // namespace

int Colliders::inSphere(const glm::vec3& centre, float radius, uint32_t mask, std::span<Collider*> found) {
  return inSolid({.centre = centre, .radius = radius}, mask, found);
}

int Colliders::inBox(const glm::vec3& centre, const glm::vec3& halfSize, const glm::quat& rotation, uint32_t mask,
                     std::span<Collider*> found) {
  return inSolid({centre, rotation, halfSize}, mask, found);
}

int Colliders::onWay(const glm::vec3& from, const glm::vec3& direction, float radius, float distance, uint32_t mask,
                     std::span<ColliderHit> hits) {
  if (glm::dot(direction, direction) == 0) distance = 0;
  const glm::vec3 unit = distance > 0 ? glm::normalize(direction) : glm::vec3(0);
  size_t count = 0;
  ColliderIndex::Get().Walk(from, from + unit * distance, glm::vec3(radius), mask, [&](Collider& collider) {
    if (count == hits.size()) return;
    const Solid& body = collider.GetSolid();
    const float way = wayTo(body, from, unit, radius, distance);
    if (way > distance) return;
    const glm::vec3 centre = from + unit * way;
    // The nearest point of the body's surface, seen from the sphere.
    const glm::vec3 local = glm::conjugate(body.rotation) * (centre - body.centre);
    const glm::vec3 core = body.centre + body.rotation * glm::clamp(local, -body.halfSize, body.halfSize);
    const glm::vec3 out = centre - core;
    const float length = glm::length(out);
    hits[count++] = {&collider, length > body.radius ? core + out * (body.radius / length) : centre, way};
  });
  return static_cast<int>(count);
}

}  // namespace Engine
