#include "engine/scene/Transform.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/scene/SceneObject.h"

namespace Engine {
namespace {

float inTurn(float radians) {
  float degrees = std::fmod(glm::degrees(radians), 360.f);
  if (degrees < 0) degrees += 360.f;
  return degrees >= 360.f ? 0.f : degrees;
}

}  // namespace

glm::quat rotationOf(const glm::vec3& degrees) {
  const glm::vec3 half = glm::radians(degrees) * 0.5f;
  const glm::quat x(std::cos(half.x), std::sin(half.x), 0, 0);
  const glm::quat y(std::cos(half.y), 0, std::sin(half.y), 0);
  const glm::quat z(std::cos(half.z), 0, 0, std::sin(half.z));
  return y * x * z;
}

glm::vec3 eulerAnglesOf(const glm::quat& q) {
  const float sinX = glm::clamp(2 * (q.w * q.x - q.y * q.z), -1.f, 1.f);
  // Looking straight up or down, turns about y and z are the same; all of it is told as y.
  if (std::abs(sinX) > 0.999999f) {
    return {inTurn(std::asin(sinX)), inTurn(2 * std::atan2(q.y, q.w)), 0};
  }
  return {inTurn(std::asin(sinX)), inTurn(std::atan2(2 * (q.w * q.y + q.x * q.z), 1 - 2 * (q.x * q.x + q.y * q.y))),
          inTurn(std::atan2(2 * (q.w * q.z + q.x * q.y), 1 - 2 * (q.x * q.x + q.z * q.z)))};
}

glm::vec3 Transform::GetLocalEulerAngles() const { return eulerAnglesOf(_rotation); }

void Transform::SetLocalPosition(const glm::vec3& position) {
  ++_moves;
  if (position == _position) return;
  _position = position;
  Touch();
}

void Transform::SetLocalRotation(const glm::quat& rotation) {
  if (rotation == _rotation) return;
  _rotation = rotation;
  Touch();
}

void Transform::SetLocalScale(const glm::vec3& scale) {
  if (scale == _scale) return;
  _scale = scale;
  Touch();
}

void Transform::SetLocalEulerAngles(const glm::vec3& degrees) { SetLocalRotation(rotationOf(degrees)); }

glm::vec3 Transform::GetPosition() const {
  const SceneObject* parent = _object.GetParent();
  return parent ? parent->transform.ToWorld(_position) : _position;
}

glm::quat Transform::GetRotation() const {
  const SceneObject* parent = _object.GetParent();
  return parent ? parent->transform.GetRotation() * _rotation : _rotation;
}

glm::vec3 Transform::GetEulerAngles() const { return eulerAnglesOf(GetRotation()); }

glm::vec3 Transform::GetLossyScale() const {
  const SceneObject* parent = _object.GetParent();
  return parent ? parent->transform.GetLossyScale() * _scale : _scale;
}

void Transform::SetPosition(const glm::vec3& position) {
  const SceneObject* parent = _object.GetParent();
  SetLocalPosition(parent ? parent->transform.ToLocal(position) : position);
}

void Transform::SetRotation(const glm::quat& rotation) {
  const SceneObject* parent = _object.GetParent();
  SetLocalRotation(parent ? glm::inverse(parent->transform.GetRotation()) * rotation : rotation);
}

void Transform::SetEulerAngles(const glm::vec3& degrees) { SetRotation(rotationOf(degrees)); }

const glm::mat4& Transform::GetMatrix() const {
  if (_matrixVersion == _version) return _matrix;
  _matrix = glm::mat4_cast(_rotation);
  _matrix[0] *= _scale.x;
  _matrix[1] *= _scale.y;
  _matrix[2] *= _scale.z;
  _matrix[3] = glm::vec4(_position, 1);
  if (const SceneObject* parent = _object.GetParent()) _matrix = parent->transform.GetMatrix() * _matrix;
  _matrixVersion = _version;
  return _matrix;
}

glm::vec3 Transform::ToWorld(const glm::vec3& localPoint) const { return GetMatrix() * glm::vec4(localPoint, 1); }

// Solved step by step, so that a scale of 0 along one axis gives 0 there and not infinities everywhere.
glm::vec3 Transform::ToLocal(const glm::vec3& worldPoint) const {
  const SceneObject* parent = _object.GetParent();
  const glm::vec3 inParent = parent ? parent->transform.ToLocal(worldPoint) : worldPoint;
  const glm::vec3 turned = glm::inverse(_rotation) * (inParent - _position);
  const auto divide = [](float a, float b) { return b == 0 ? 0 : a / b; };
  return {divide(turned.x, _scale.x), divide(turned.y, _scale.y), divide(turned.z, _scale.z)};
}

void Transform::Watch(Watcher& watcher) {
  watcher._next = _watchers;
  _watchers = &watcher;
}

void Transform::Unwatch(Watcher& watcher) {
  Watcher** link = &_watchers;
  while (*link && *link != &watcher) link = &(*link)->_next;
  if (*link) *link = watcher._next;
}

void Transform::Touch() {
  ++_version;
  for (Watcher* watcher = _watchers; watcher; watcher = watcher->_next) watcher->OnMoved();
  for (SceneObject* child : _object.GetChildren()) child->transform.Touch();
}

}  // namespace Engine
