#include "views/hosts/AnimatorHost.h"

#include "assets/ContainerManager.h"
#include "engine/loop/Clock.h"
#include "engine/scene/Needs.h"
#include "views/SpriteAnimation.h"

namespace ScenoComponents {

static const Engine::Needs::Of<AnimatorHost> needsOfAnimatorHost([](const Engine::Needs& needs) {
  needs.Within<SpriteRenderer>();
  needs.Beside<IEcsEntity>();
});

void AnimatorHost::Awake() {
  if (!_renderer) _renderer = GetObject().GetComponentInChildren<SpriteRenderer>(true);
  if (!_renderer)
    throw Engine::MissingComponentError(fmt::format("\"{}\" has no sprite to animate", GetObject().GetPath()));
  AddLayer({}, *_renderer);
  for (SpriteRenderer* renderer : FindLayers()) AddLayer(renderer->GetObject().name, *renderer);
}

void AnimatorHost::AddLayer(std::string key, SpriteRenderer& renderer) {
  const Engine::Transform& place = renderer.GetTransform();
  _layers.push_back(
      {std::move(key), &renderer, {place.GetLocalPosition(), place.GetLocalRotation(), place.GetLocalScale()}});
}

std::vector<SpriteRenderer*> AnimatorHost::FindLayers() {
  std::vector<SpriteRenderer*> found;
  for (SpriteRenderer* renderer : GetObject().GetComponentsInChildren<SpriteRenderer>(true))
    if (_renderer != renderer && renderer->GetObject().name != "shadow") found.push_back(renderer);
  return found;
}

void AnimatorHost::Bind() {
  _mainEntity = GetComponent<IEcsEntity>().GetEntity();
  _mainEntity.Set<IRenderable>(this);
  for (Layer& layer : _layers) {
    if (layer.IsMain()) {
      layer.entity = _mainEntity;
    } else {
      if (!_mainEntity.Has<SimpleAnimationLayers>()) _mainEntity.Set(SimpleAnimationLayers{});
      const auto named = [&](const AnimationLayer& known) { return known.name == layer.key; };
      auto& known = _mainEntity.Get<SimpleAnimationLayers>().layers;
      const auto found = std::find_if(known.begin(), known.end(), named);
      if (found != known.end() && found->entity.IsAlive()) {
        layer.entity = found->entity;
      } else {
        if (found != known.end()) known.erase(found);
        layer.entity = _mainEntity.GetWorld()->CreateEntity();
        layer.entity.Set(Owner{_mainEntity});
        _mainEntity.Get<SimpleAnimationLayers>().layers.push_back({layer.key, layer.entity});
      }
    }
    layer.entity.Set(SceneRef<SpriteRenderer>{layer.renderer});
    layer.current = {};
  }
}

void AnimatorHost::SetRenderersEnabled(bool enabled) {
  for (const Layer& layer : _layers) {
    const bool hasPicture = layer.IsMain() || !layer.current.IsEmpty();
    if (layer.renderer) layer.renderer->SetEnabled(enabled && hasPicture);
  }
}

SimpleAnimation AnimatorHost::FindClip(IAnimationContainer& animations, const std::string& key, int variation) {
  const std::span<const SimpleAnimation> variations = animations.GetVariations(key);
  if (variations.empty()) return {};
  SimpleAnimation clip = variations[static_cast<size_t>(variation) % variations.size()];
  clip.eventReceiver = static_cast<IAnimationEventReceiver*>(this);
  return clip;
}

void AnimatorHost::Play(Layer& layer, const SimpleAnimation& clip) {
  layer.current = clip;
  layer.entity.Remove<SimpleAnimationSet>();  // else it would change the clip's sprites
  layer.entity.Set(clip);
  ShowFrame(layer, clip);
}

void AnimatorHost::ShowFrame(const Layer& layer, const SimpleAnimation& clip) {
  if (clip.sprites.empty() || !layer.renderer) return;
  const auto frame = static_cast<size_t>(std::max(clip.time, 0.f) / Engine::Clock::fixedStep);
  layer.renderer->sprite = clip.sprites[std::min(frame, clip.sprites.size() - 1)];
}

void AnimatorHost::Continue(Layer& layer, const SimpleAnimation& clip) {
  const auto* saved = _mainEntity.TryGet<SimpleAnimation>();
  if (saved && !clip.IsEmpty()) return Play(layer, clip.Continued(*saved));
  if (layer.IsMain()) return;
  layer.entity.Remove<SimpleAnimation>();  // without its pictures it would end the layer
  layer.renderer->SetEnabled(false);
}

void AnimatorHost::StandUp(const Layer& layer) {
  Engine::Transform& place = layer.renderer->GetTransform();
  place.SetLocalPosition(layer.stance.position);
  place.SetLocalRotation(layer.stance.rotation);
  place.SetLocalScale(layer.stance.scale);
  layer.renderer->flipX = false;
  layer.renderer->order = 0;
}

void AnimatorHost::LayDown(SpriteRenderer& renderer, float height) {
  Engine::Transform& transform = renderer.GetTransform();
  transform.SetLocalEulerAngles({90, 0, 0});
  transform.SetLocalScale({1, Const::ZStretch, 1});
  transform.SetLocalPosition({0, height, 0});
  renderer.order = -1;  // whoever stands on it stands before it, also beyond its middle
}

void AnimatorHost::ShowShadow(SpriteRenderer* renderer, UnitShadow shadow) {
  if (!renderer) return;
  renderer->GetObject().SetActive(shadow != UnitShadow::None);
  if (shadow == UnitShadow::None) return;
  renderer->sprite = &DataAccess::AssetContainers::ContainerManager::Shadows().Get(Engine::enumName(shadow));
}

}  // namespace ScenoComponents
