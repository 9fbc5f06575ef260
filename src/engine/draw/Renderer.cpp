#include "engine/draw/Renderer.h"

namespace Engine {
namespace {

std::vector<Renderer*> enabled;

}  // namespace

Bounds Bounds::Of(const glm::vec4& area, const glm::mat4& place) {
  const glm::vec3 corner(place * glm::vec4(area.x, area.y, 0, 1));
  const glm::vec3 right = glm::vec3(place[0]) * area.z, up = glm::vec3(place[1]) * area.w;
  return {corner + min(right, 0.f) + min(up, 0.f), corner + max(right, 0.f) + max(up, 0.f)};
}

void Renderer::OnEnable() {
  _place = enabled.size();
  enabled.push_back(this);
}

void Renderer::OnDisable() {
  enabled.back()->_place = _place;
  enabled[_place] = enabled.back();
  enabled.pop_back();
}

std::span<Renderer* const> Renderer::GetEnabled() { return enabled; }

}  // namespace Engine
