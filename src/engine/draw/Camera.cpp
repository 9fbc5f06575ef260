#include "engine/draw/Camera.h"

#include "engine/device/Screen.h"
#include "engine/draw/SpriteRenderer.h"

namespace Engine {
namespace {

std::vector<Camera*> enabled;

// A part of the camera's picture, which itself reaches by 1 from its middle.
struct Part {
  glm::vec2 center{0}, reach{1};

  bool Meets(const Part& other) const {
    return glm::all(glm::lessThanEqual(glm::abs(center - other.center), reach + other.reach));
  }
};

struct Seen {
  int order;
  float depth;
  const Renderer* renderer;
  Part part;
};
std::vector<Seen> seen, scenery;  // kept between frames, so that drawing allocates nothing

Part partOf(const Bounds& bounds, const glm::mat4& view) {
  Part part{glm::vec2(view * glm::vec4(bounds.GetCenter(), 1)), glm::vec2(0)};
  const glm::vec3 extents = bounds.GetExtents();
  for (int axis = 0; axis < 3; ++axis) part.reach += abs(glm::vec2(view[axis])) * extents[axis];
  return part;
}

// Just before the scenery that would hide it. So whoever stands before that scenery still hides it.
void bringIntoSight(Seen& one) {
  for (const Seen& other : scenery)
    if (other.depth <= one.depth && other.part.Meets(one.part)) one.depth = std::nextafter(other.depth, -INFINITY);
}

// In the order in which it is drawn.
void findSeen(const glm::mat4& view, LayerMask hidden) {
  seen.clear();
  scenery.clear();
  for (const Renderer* renderer : Renderer::GetEnabled()) {
    if (hidden.value >> renderer->GetObject().layer & 1) continue;
    const float depth = (view * renderer->GetTransform().GetMatrix()[3]).z;
    const Seen one{renderer->order, depth, renderer, partOf(renderer->GetBounds(), view)};
    if (!std::isfinite(depth) || !one.part.Meets({})) continue;
    seen.push_back(one);
    if (renderer->isScenery) scenery.push_back(one);
  }
  for (Seen& one : seen)
    if (one.renderer->staysInSight) bringIntoSight(one);
  std::ranges::sort(seen, [](const Seen& a, const Seen& b) {
    if (a.order != b.order) return a.order < b.order;
    return a.depth != b.depth ? a.depth > b.depth : a.renderer->GetSerial() < b.renderer->GetSerial();
  });
}

void drawMasks(Painter& painter) {
  painter.ClearMask();
  painter.BeginMask();
  for (const SpriteMask* mask : SpriteMask::GetEnabled())
    if (mask->sprite) painter.Draw(*mask->sprite, {.place = mask->GetTransform().GetMatrix()});
  painter.EndMask();
}

}  // namespace

Camera* Camera::GetMain() {
  const auto cameras = GetEnabled();
  const auto main = std::ranges::find(cameras, glm::ivec2(0), &Camera::textureSize);
  return main == cameras.end() ? nullptr : *main;
}

std::span<Camera* const> Camera::GetEnabled() {
  if (!std::ranges::is_sorted(enabled, {}, &Camera::order)) std::ranges::stable_sort(enabled, {}, &Camera::order);
  return enabled;
}

void Camera::OnEnable() { enabled.push_back(this); }
void Camera::OnDisable() { std::erase(enabled, this); }

glm::ivec2 Camera::GetPixelSize() const {
  if (textureSize != glm::ivec2(0)) return textureSize;
  return glm::ivec2(glm::vec2(Screen::size()) * glm::vec2(viewport.z, viewport.w) + 0.5f);
}

float Camera::GetAspect() const {
  const glm::vec2 size(GetPixelSize());
  return size.x / size.y;
}

glm::mat4 Camera::GetView() const {
  const glm::mat4 turn(glm::mat3_cast(glm::inverse(GetTransform().GetRotation())));
  glm::mat4 view = turn;
  view[3] = turn * glm::vec4(-GetTransform().GetPosition(), 1);
  const glm::vec3 scale(1 / (orthographicSize * GetAspect()), 1 / orthographicSize, 1);
  for (int column = 0; column < 4; ++column) view[column] *= glm::vec4(scale, 1);
  // It moves by whole pixels: what stands still in the world then keeps its look while the camera goes by.
  const glm::vec2 half = glm::vec2(GetPixelSize()) * 0.5f;
  const glm::vec2 origin = (glm::round((glm::vec2(view[3]) + 1.f) * half)) / half - 1.f;
  view[3].x = origin.x;
  view[3].y = origin.y;
  return view;
}

glm::vec3 Camera::WorldToViewport(const glm::vec3& point) const {
  const glm::vec3 inView(GetView() * glm::vec4(point, 1));
  return {inView.x * 0.5f + 0.5f, inView.y * 0.5f + 0.5f, inView.z};
}

glm::vec3 Camera::ViewportToWorld(const glm::vec3& point) const {
  return glm::vec3(glm::inverse(GetView()) * glm::vec4(point.x * 2 - 1, point.y * 2 - 1, point.z, 1));
}

glm::vec3 Camera::ViewportToScreen(const glm::vec3& point) const {
  const glm::vec2 screen(textureSize == glm::ivec2(0) ? Screen::size() : textureSize);
  const glm::vec4 part = textureSize == glm::ivec2(0) ? viewport : glm::vec4(0, 0, 1, 1);
  return {(part.x + point.x * part.z) * screen.x, (part.y + point.y * part.w) * screen.y, point.z};
}

glm::vec3 Camera::ScreenToViewport(const glm::vec3& point) const {
  const glm::vec3 corner = ViewportToScreen({0, 0, 0});
  const glm::vec3 length = ViewportToScreen({1, 1, 0}) - corner;
  return {(point.x - corner.x) / length.x, (point.y - corner.y) / length.y, point.z};
}

void Camera::SetTarget(Painter& painter, const RenderTexture& screen) {
  if (textureSize == glm::ivec2(0)) {
    _texture.reset();
    const glm::ivec2 corner(ViewportToScreen({0, 0, 0}) + 0.5f);
    return painter.SetTarget(screen, glm::ivec4(corner, GetPixelSize()));
  }
  if (!_texture) _texture = std::make_unique<RenderTexture>(textureSize);
  _texture->Resize(textureSize);
  painter.SetTarget(*_texture);
}

void Camera::Draw(Painter& painter, const RenderTexture& screen) {
  SetTarget(painter, screen);
  if (clears) painter.Clear(background);
  const glm::mat4 view = GetView();
  painter.SetView(view);

  findSeen(view, hiddenLayers);
  if (std::ranges::any_of(seen, [](const Seen& one) { return one.renderer->masking != Masking::Ignored; }))
    drawMasks(painter);
  for (const Seen& one : seen) {
    painter.SetMasking(one.renderer->masking);
    one.renderer->Draw(painter);
  }
  painter.SetMasking(Masking::Ignored);
}

}  // namespace Engine
