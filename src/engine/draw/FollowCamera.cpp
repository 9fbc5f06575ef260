#include "engine/draw/FollowCamera.h"

#include <glm/gtc/noise.hpp>

#include "engine/loop/Clock.h"

namespace Engine {
namespace {

std::vector<VirtualCamera*> cameras;  // the enabled ones, the latest last
std::vector<CameraBrain*> brains;

VirtualCamera* findLive() {
  VirtualCamera* live = nullptr;
  for (VirtualCamera* camera : cameras)
    if (!live || camera->priority >= live->priority) live = camera;
  return live;
}

}  // namespace

void VirtualCamera::OnEnable() { cameras.push_back(this); }
void VirtualCamera::OnDisable() { std::erase(cameras, this); }

// Where the camera has to stand so that the object it follows is in the middle of its picture.
glm::vec3 VirtualCamera::GetTarget() const {
  return follow->transform.GetPosition() - GetTransform().GetRotation() * glm::vec3(0, 0, distance);
}

void VirtualCamera::Snap() {
  if (follow) GetTransform().SetPosition(GetTarget());
}

void VirtualCamera::Follow(float seconds, float aspect) {
  if (!follow) return;
  Transform& transform = GetTransform();
  const glm::quat rotation = transform.GetRotation();
  glm::vec3 way = glm::inverse(rotation) * (GetTarget() - transform.GetPosition());
  const glm::vec2 free = deadZone * orthographicSize * glm::vec2(aspect, 1);
  way.x -= std::clamp(way.x, -free.x, free.x);
  way.y -= std::clamp(way.y, -free.y, free.y);
  if (damping > 0) way *= 1 - std::exp(-seconds * 3 / damping);
  transform.SetPosition(transform.GetPosition() + rotation * way);
}

void CameraBrain::OnEnable() { brains.push_back(this); }
void CameraBrain::OnDisable() { std::erase(brains, this); }
CameraBrain* CameraBrain::GetActive() { return brains.empty() ? nullptr : brains.front(); }

float CameraBrain::GetBlendTime(std::string_view from, std::string_view to) const {
  for (const Blend& blend : customBlends)
    if ((blend.from == from || blend.from == anyCamera) && (blend.to == to || blend.to == anyCamera)) return blend.time;
  return defaultBlend;
}

// Follows and blends also while the game stands still; only shaking stops with it.
void CameraBrain::Follow() {
  auto* camera = TryGetComponent<Camera>();
  VirtualCamera* const live = findLive();
  if (!camera || !live || std::exchange(_frame, Clock::frame()) == Clock::frame()) return;
  const float seconds = Clock::unscaledDeltaTime();
  for (VirtualCamera* one : cameras) one->Follow(seconds, camera->GetAspect());

  if (_live != live) {
    _from = _shown;
    _blendTime = 0;
    _blendLength = _liveName.empty() ? 0 : GetBlendTime(_liveName, live->GetObject().name);
    _live = live;
    _liveName = live->GetObject().name;
  }
  _blendTime = std::min(_blendTime + seconds, _blendLength);
  _shown = {live->GetTransform().GetPosition(), live->GetTransform().GetRotation(), live->orthographicSize};
  if (_blendTime < _blendLength) {
    const float part = glm::smoothstep(0.f, 1.f, _blendTime / _blendLength);
    _shown.position = mix(_from.position, _shown.position, part);
    _shown.rotation = glm::slerp(_from.rotation, _shown.rotation, part);
    _shown.orthographicSize = glm::mix(_from.orthographicSize, _shown.orthographicSize, part);
  }

  const float time = static_cast<float>(Clock::time()) * live->frequencyGain;
  const glm::vec3 shake(glm::simplex(glm::vec2(time, 0)), glm::simplex(glm::vec2(time, 100)), 0);
  GetTransform().SetRotation(_shown.rotation);
  _shake = _shown.rotation * shake * live->amplitudeGain;
  GetTransform().SetPosition(_shown.position + _shake);
  camera->orthographicSize = _shown.orthographicSize;
}

void CameraBrain::Cut() {
  const VirtualCamera* live = findLive();
  if (!live) return;
  _frame = Clock::frame();
  _shown.position = live->GetTransform().GetPosition();
  _shake = glm::vec3(0);
  GetTransform().SetPosition(_shown.position);
}

}  // namespace Engine
