#pragma once
// How statuses are seen and heard.

#include "data/Visuals.h"
#include "statuses/StatusSystem.h"

namespace Data::Components::Fight::Statuses {

struct StatusEffect {};  // an effect that goes with the status it has as its Source
// Of a status that the player sees.
struct LastIcon {
  EntityLink icon;
};

}  // namespace Data::Components::Fight::Statuses

namespace Systems {

struct StatusLook {
  RowId effect{};  // none: there is nothing to be seen
  glm::vec2 offset{};
};

// Shows an effect where the status is: on its unit, or on the ground. It moves along, and ends with the status.
Entity showEffect(Entity status, const StatusLook& look);
void hideEffects(Entity status);

class StatusEffectHandler final : public IStatusHandler {
 public:
  using LookOf = StatusLook (*)(Entity status);
  StatusEffectHandler(World& world, LookOf look);
  bool OnAdded(Entity status) override;
  void OnRemoved(Entity status) override;

 private:
  const LookOf _look;
  EntityMultiMap<Source>& _effects;
};

// Tints the unit for as long as the status works. Merges leave the tint alone: auras merge several times a second, and
// would make it flicker.
class ShaderGradientHandler final : public IStatusHandler {
 public:
  ShaderGradientHandler(World& world, GradientTex gradient) : _world(world), _gradient(gradient) {}
  bool OnAdded(Entity status) override;
  void OnRemoved(Entity status) override;
  void OnRestored(Entity status) override { OnAdded(status); }  // another colour may have lain over it

 private:
  World& _world;
  const GradientTex _gradient;
};

// A sound that fades away with the status.
class SoundHandler final : public IStatusHandler {
 public:
  SoundHandler(World&, const char* group, float fadeOutDuration) : _group(group), _fadeOutDuration(fadeOutDuration) {}
  bool OnAdded(Entity status) override;

 private:
  const char* const _group;
  const float _fadeOutDuration;  // seconds
};

// An icon that runs down with a status of the player's. Time that is added to the status has an icon of its own, which
// waits for its turn.
class IconHandler final : public IStatusHandler {
 public:
  IconHandler(World&, StatusIconKind kind, Icon icon) : _kind(kind), _icon(std::move(icon)) {}
  bool OnAdded(Entity status) override;
  void OnStatusMerged(Entity status, StatusBehaviour behaviour, float added) override;
  void OnRestored(Entity status) override;
  void OnRemoved(Entity status) override;

 private:
  Entity CreateIcon(Entity status, float time) const;

  const StatusIconKind _kind;
  const Icon _icon;
};

}  // namespace Systems
