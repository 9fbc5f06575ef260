#include "statuses/ShownHandlers.h"

#include "assets/EntityFacade.h"
#include "combat/damage/UnpackCarriers.h"
#include "data/Movement.h"
#include "data/SceneLinks.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/loop/Clock.h"

namespace Systems {

// --- Effects

Entity showEffect(Entity status, const StatusLook& look) {
  const Entity effect = DataAccess::EntityFacade::GetEffect(*status.GetWorld(), look.effect);
  const Entity unit = ownerOf(status);
  effect.Set(Source{status});
  if (!status.Has<Position>()) effect.Set(Owner{unit});
  effect.SetSameAs<Position>(status.Has<Position>() ? status : unit);
  if (look.offset != glm::vec2(0)) effect.Set(Offset{look.offset});
  if (status.Has<Radius>()) effect.Set(status.Get<Radius>());
  effect.Set<StatusEffect>();
  effect.Set<EndsWithUnit>();
  return effect;
}

static EntityMultiMap<Source>& shownEffects(World& world) {
  return world.GetEntities().With<StatusEffect>().Without<Disposing>().SharedMultiMap<Source>();
}

void hideEffects(Entity status) {
  for (const Entity effect : copyOf(shownEffects(*status.GetWorld())[{status}])) effect.Set<Disposing>();
}

StatusEffectHandler::StatusEffectHandler(World& world, LookOf look) : _look(look), _effects(shownEffects(world)) {}

void StatusEffectHandler::OnRemoved(Entity status) {
  for (const Entity effect : copyOf(_effects[{status}])) effect.Set<Disposing>();
}

bool StatusEffectHandler::OnAdded(Entity status) {
  if (!status.Has<Position>() && !ownerOf(status).Has<Position>()) return false;
  const StatusLook look = _look(status);
  if (!look.effect) return false;
  showEffect(status, look);
  return true;
}

// --- Tints

bool ShaderGradientHandler::OnAdded(Entity status) {
  if (!ownerOf(status).Has<SceneRef<Engine::SpriteRenderer>>()) return false;
  status.Set(StartGradientMessage{status, _world.Get<TimeComponent>().time, _gradient});
  return true;
}

// The status itself may go on: it only has no effect any longer when the last skill of its kind is gone.
void ShaderGradientHandler::OnRemoved(Entity status) {
  if (!status.Has<Disposing>()) status.Set(StartGradientMessage{status, 0, GradientTex::None});
}

// --- Sounds

bool SoundHandler::OnAdded(Entity status) {
  if (!ownerOf(status).IsAlive()) return false;
  const Entity sound = CreateSoundClipEntity(*status.GetWorld(),
                                             {.groupName = _group, .interruptMode = SoundClipInterruptMode::FadeOut});
  SetName(sound, "Status sound");
  sound.Set(CreatedBy{status});
  sound.Set(Ecs::Markable<float, SoundClip>{_fadeOutDuration});
  return true;
}

// --- Icons

Entity IconHandler::CreateIcon(Entity status, float time) const {
  const Entity icon = status.GetWorld()->CreateEntity();
  icon.Set(Lifetime{time});
  icon.SetDisabled(Expiring{});
  icon.Set(_kind);
  icon.Set(_icon);
  status.Set(LastIcon{icon});
  return icon;
}

bool IconHandler::OnAdded(Entity status) {
  if (!ownerOf(status).Has<PlayerComponent>()) return false;
  const auto* lifetime = status.TryGet<Lifetime>();
  const Entity icon = CreateIcon(status, lifetime ? lifetime->value.Get() : UNLIMITED);
  if (const auto* life = status.TryGet<Expiring>()) icon.Set(*life);
  return true;
}

void IconHandler::OnStatusMerged(Entity status, StatusBehaviour behaviour, float added) {
  const Entity last = status.Get<LastIcon>().icon;
  if (behaviour == StatusBehaviour::Refresh) {
    if (auto* lifetime = last.TryGet<Lifetime>()) lifetime->value.Add(added);
    return;
  }
  // It takes two steps until the next icon has its turn.
  const Entity icon = CreateIcon(status, added - 2 * Engine::Clock::fixedStep);
  if (!last.IsAlive() || last.Has<Disposing>()) return icon.Enable<Expiring>();
  World& world = *status.GetWorld();
  icon.SetDisabled(WaitingInteraction{});
  Mark<UnpackEnableComponentSystem, Expiring>(icon);
  last.Set(Interactor{.abortOnDispose = false});
  world.Publish(StartedMessage{last});
  world.Publish(WaitingMessage{last, icon, InteractionStep::Finished});
}

// Runs of earlier versions were saved without their icons.
void IconHandler::OnRestored(Entity status) {
  if (!status.Has<LastIcon>()) OnAdded(status);
}

void IconHandler::OnRemoved(Entity status) {
  if (const Entity icon = status.Get<LastIcon>().icon; icon.IsAlive()) icon.Set<Disposing>();
}

}  // namespace Systems
