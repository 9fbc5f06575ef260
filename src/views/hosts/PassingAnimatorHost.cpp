#include "views/hosts/PassingAnimatorHost.h"

#include "data/EntityExtensions.h"
#include "data/Skills.h"

namespace ScenoComponents {

std::string PassingAnimatorHost::BySkill(const IAnimationContainer& animations, const std::string& clip) const {
  const auto* skill = GetOrDefault<CreatedBy>(_mainEntity).value.TryGet<Skill>();
  if (!skill) return clip;
  static std::string own;  // keeps its memory: every shot asks
  own.clear();
  fmt::format_to(std::back_inserter(own), "level{}-{}", skill->level.Get(), clip);
  return animations.GetVariations(own).empty() ? clip : own;
}

std::string PassingAnimatorHost::ByTargets(const IAnimationContainer& animations, const std::string& clip,
                                           const TargetType* targets) {
  if (!targets || targets->TeamValue() != TargetType::PLAYER) return clip;
  std::string hostile = "hostile-" + clip;
  return animations.GetVariations(hostile).empty() ? clip : hostile;
}

void PassingAnimatorHost::FindClips(IAnimationContainer& animations, std::array<std::string, STAGES> names,
                                    int variation) {
  _names = std::move(names);
  _isDestroying = false;
  for (Layer& layer : _layers) {
    for (size_t stage = 0; stage < STAGES; ++stage)
      layer.clips[stage] = FindClip(animations, layer.NameOf(_names[stage]), variation);
    layer.renderer->SetEnabled(true);
    StandUp(layer);  // it may have flown or lain otherwise before it came from its pool
  }
}

void PassingAnimatorHost::Appear() {
  for (Layer& layer : _layers) {
    const SimpleAnimation& clip = layer.clips[layer.clips[APPEARING].IsEmpty() ? STAYING : APPEARING];
    layer.renderer->SetEnabled(!clip.IsEmpty());
    if (!clip.IsEmpty()) Play(layer, clip);
  }
}

void PassingAnimatorHost::Leave() {
  _isDestroying = true;
  if (!Main().clips[LEAVING].IsEmpty())
    for (Layer& layer : _layers) Outlive(layer);
  for (size_t i = _layers.size(); i-- > 0;) {  // the main one last, since it may take the whole object with it
    Layer& layer = _layers[i];
    if (layer.clips[LEAVING].IsEmpty()) {
      if (layer.IsMain() && _mainEntity.IsAlive()) _mainEntity.Disable<IRenderable>();
      Vanish(layer);
    } else {
      Play(layer, layer.clips[LEAVING]);
    }
  }
}

void PassingAnimatorHost::Outlive(Layer& layer) {
  const Entity before = layer.entity;
  const bool goes = !before.IsAlive() || before.Has<Disposing>();
  if (goes) {
    layer.entity = before.GetWorld()->CreateEntity();
    layer.entity.Set(SceneRef<SpriteRenderer>{layer.renderer});
    layer.entity.Set<DontSerialize>();  // what it shows is gone from the run
  }
  if (!layer.IsMain()) return layer.entity.Set(Owner{_mainEntity});
  if (!goes) return;
  _mainEntity = layer.entity;
  if (!before.IsAlive() || !before.IsEnabled<IScenoComponentPool>()) return;
  // The object goes back to its pool when the clip is over, not with the entity that it showed.
  _mainEntity.Set(before.Get<ScenoComponent>());
  _mainEntity.Set<IScenoComponentPool>(before.GetHolder<IScenoComponentPool>());
  before.Remove<IScenoComponentPool>();
}

void PassingAnimatorHost::Vanish(Layer& layer) {
  _isDestroying = true;
  if (IsPooled()) return;
  if (layer.IsMain()) {
    Destroy(GetObject());
  } else if (layer.renderer) {
    Destroy(layer.renderer->GetObject());
  }
}

void PassingAnimatorHost::Process(const std::string& event, const SimpleAnimation&, SimpleAnimation& next) {
  for (Layer& layer : _layers) {
    if (event == layer.EndOf(_names[APPEARING])) {
      next = layer.current = layer.clips[STAYING];
      return;
    }
    if (event == layer.EndOf(_names[LEAVING])) {
      next = {};
      Vanish(layer);
      return;
    }
  }
}

void PassingAnimatorHost::Restore(bool) {
  _isDestroying = false;
  const auto* saved = _mainEntity.TryGet<SimpleAnimation>();
  if (!saved) return;
  size_t stage = STAYING;
  for (size_t i = 0; i < STAGES; ++i)
    if (saved->key == animationKey(_names[i])) stage = i;
  _isDestroying = stage == LEAVING;
  for (size_t i = _layers.size(); i-- > 0;) Continue(_layers[i], _layers[i].clips[stage]);
}

void PassingAnimatorHost::Reset() {
  if (auto* link = TryGetComponent<IEcsEntity>()) link->SetEntity({});
  GetTransform().SetPosition(glm::vec3(0));
  GetTransform().SetRotation(glm::quat(1, 0, 0, 0));
  for (Layer& layer : _layers) {
    layer.renderer->SetEnabled(false);
    layer.entity = {};
    layer.current = {};
  }
  _mainEntity = {};
  _isDestroying = false;
}

}  // namespace ScenoComponents
