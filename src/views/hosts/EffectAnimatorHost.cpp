#include "views/hosts/EffectAnimatorHost.h"

#include "core/RND.h"
#include "data/Interactions.h"
#include "data/Skills.h"
#include "statuses/ShownHandlers.h"

namespace Systems {
class EffectPreparationSystem;
}

namespace ScenoComponents {

using namespace Data::Messages;

namespace {

constexpr float MIN_GROUND_EFFECT_HEIGHT = 0.003f, MAX_GROUND_EFFECT_HEIGHT = 0.497f;
constexpr float Z_STEP = 0.001f;
constexpr int Z_ORDERS = 100;
constexpr float FRONT_HEIGHT = 35, BACK_HEIGHT = 6;  // of standing layers, along the camera's line of sight

// The variation that is drawn as large as that.
int closestTo(float radius, std::span<const SimpleAnimation> variations) {
  const auto difference = [radius](const SimpleAnimation& clip) {
    int widest = 0;
    for (const Engine::Sprite* sprite : clip.sprites) widest = std::max(widest, sprite->size.x);
    return std::abs(static_cast<float>(widest) / 2 - radius);
  };
  return static_cast<int>(std::ranges::min_element(variations, {}, difference) - variations.begin());
}

}  // namespace

void EffectAnimatorHost::Setup(IAnimationContainer& animations, const std::string& address) {
  Bind();
  const Entity status = GetOrDefault<Source>(_mainEntity).value;  // if it shows one, such as burning ground
  const std::string clip = BySkill(animations, ByTargets(animations, address, status.TryGet<TargetType>()));
  int variation = RND::Instance().Next(1 << 16);
  // What burns the player is drawn wider than its radius, by his creature's body: the plain clips tell the size.
  const auto variations = animations.GetVariations(address);
  if (const auto* radius = _mainEntity.TryGet<Radius>(); radius && !variations.empty())
    variation = closestTo(radius->value, variations);
  FindClips(animations, {"in", clip, "out"}, variation);
  Place();
  _mainEntity.Set<AnimationReady>();
}

void EffectAnimatorHost::Place() {
  const auto* creator = _mainEntity.TryGet<EffectCreator>();
  const bool isOnGround = creator && creator->isOnGround;
  const float groundHeight = isOnGround ? creator->groundHeight : 0;
  _zOrder = static_cast<float>(_zOrderCounter) * Z_STEP;
  _zOrderCounter = (_zOrderCounter + 1) % Z_ORDERS;
  if (groundHeight + _zOrder >= MAX_GROUND_EFFECT_HEIGHT) {
    _zOrder = 0;
    _zOrderCounter = 1;
  }

  // What shows a status is covered by whoever covers its unit. The player's creature is always in front.
  const Entity unit = GetOrDefault<Owner>(_mainEntity).value;
  const bool isWorn = _mainEntity.Has<StatusEffect>() && !unit.Has<PlayerComponent>();
  const glm::vec2 offset = _mainEntity.IsEnabled<Offset>() ? _mainEntity.Get<Offset>().value : glm::vec2(0);
  for (const Layer& layer : _layers) {
    const float standing = isWorn || layer.key == "back" ? BACK_HEIGHT : FRONT_HEIGHT;
    const float height = isOnGround ? groundHeight + MIN_GROUND_EFFECT_HEIGHT : standing;
    if (isOnGround) LayDown(*layer.renderer, height);
    const glm::vec2 place = offset + glm::vec2(isOnGround ? 0 : layer.stance.position.x, height);
    layer.renderer->GetTransform().SetLocalPosition({place, -height});
  }
}

void EffectAnimatorHost::SetPosition(glm::vec3 position) {
  PassingAnimatorHost::SetPosition(position + glm::vec3(0, _zOrder, -_zOrder));
}

// The effect's own entity plays the leaving clip, and not one that outlives it: DisposeSystem waits for effects. One
// that nobody is to see any more goes at once.
void EffectAnimatorHost::End() {
  if (_isDestroying) return;
  const bool isSeen = _mainEntity.IsEnabled<IRenderable>();
  Leave();
  if ((isSeen && !Main().clips[LEAVING].IsEmpty()) || !_mainEntity.IsAlive()) return;
  _mainEntity.Disable<IRenderable>();
  _mainEntity.Set<Disposing>();
}

void EffectAnimatorHost::Process(const std::string& event, const SimpleAnimation& animation, SimpleAnimation& next) {
  const bool isReleasing = _mainEntity.IsAlive() && _mainEntity.IsEnabled<EventTransmitter>() &&
                           _mainEntity.Has<SimpleAnimation>() && _mainEntity.Get<SimpleAnimation>() == animation;
  if (!isReleasing) return ProcessClip(event, animation, next);
  size_t stage = STAYING;
  for (const size_t other : {APPEARING, LEAVING})
    if (animation.key == animationKey(_names[other])) stage = other;
  Release(stage);
  ProcessClip(event, animation, next);
  if (!next.IsEmpty()) return;
  while (++stage < STAGES) Release(stage);  // an effect that ends gives everything free
}

void EffectAnimatorHost::ProcessClip(const std::string& event, const SimpleAnimation& animation,
                                     SimpleAnimation& next) {
  if (event == "AnimationEventCallback") return Trigger(TriggerType::Event);
  for (Layer& layer : _layers) {
    if (event != layer.EndOf(_names[STAYING])) continue;
    if (layer.IsMain()) Trigger(TriggerType::End);
    const bool hasStages = !layer.clips[APPEARING].IsEmpty() || !layer.clips[LEAVING].IsEmpty();
    if (hasStages && IsHeld()) return;
    next = layer.clips[LEAVING];
    next.IsEmpty() ? Vanish(layer) : void(_isDestroying = true);
    return;
  }
  PassingAnimatorHost::Process(event, animation, next);
}

// Warnings of an attack and what shows a status are ended by those who have called for them.
bool EffectAnimatorHost::IsHeld() const {
  return _mainEntity.Has<Marker<Systems::EffectPreparationSystem>>() || _mainEntity.Has<StatusEffect>();
}

void EffectAnimatorHost::Trigger(TriggerType type) const {
  if (!_mainEntity.IsAlive()) return;
  const auto* wanted = _mainEntity.TryGet<TriggerType>();
  if (wanted && *wanted == type) _mainEntity.GetWorld()->Publish(TriggeredMessage{_mainEntity});
}

void EffectAnimatorHost::Release(size_t event) const {
  if (!_mainEntity.IsAlive()) return;
  const auto& containers = _mainEntity.Get<EventTransmitter>().payloadContainers;
  if (event >= containers.size()) return;
  const Entity container = containers[event];
  if (container.IsAlive()) container.Disable<WaitingInteraction>();
}

Entity EffectAnimatorHost::TryAllocatePayloadForEvent(Events event) {
  if (!_mainEntity.IsAlive()) return {};
  if (!_mainEntity.Has<EventTransmitter>())
    _mainEntity.Set(EventTransmitter{std::vector<EntityLink>(Engine::enumMembers<Events>.size())});
  Norvec::World& world = *_mainEntity.GetWorld();
  EntityLink& link = _mainEntity.Get<EventTransmitter>().payloadContainers[static_cast<size_t>(event)];
  Entity container = link;
  if (container != Entity{} && !container.IsAlive()) return {};
  if (container == Entity{}) {
    container = world.CreateEntity();
    link = container;
    container.Set(PayloadContainer{_mainEntity});
    world.Publish(WaitingMessage{{}, container, InteractionStep::Finished});
  }
  const Entity payload = world.CreateEntity();
  payload.Set(Payload{container});
  payload.Set(Position{});
  _mainEntity.Enable<EventTransmitter>();
  return payload;
}

}  // namespace ScenoComponents
