#pragma once
// Tells the game world when particles of its object touch whom they look for. There, an entity stands for the particles
// and says how far they reach.

#include "data/Relationships.h"
#include "engine/draw/ParticleSystem.h"

namespace ScenoComponents {

class ParticleTriggerSender final : public Engine::Component {
 public:
  void Setup(Norvec::Entity entity);  // once

 private:
  void OnTrigger();

  Norvec::Entity _entity;
  Engine::Subscription _triggered;

  EDITOR(ParticleTriggerSender, Component)
};

}  // namespace ScenoComponents
