#pragma once
// What is seen around the player's creature while it explodes: the blast, the field that pulls its drops together, and
// the puddles out of which it rises. Whatever else stands on the same object is to be seen from the blast to the end.

#include "engine/draw/ParticleSystem.h"

namespace ScenoComponents {

class QuibExplosion final : public Engine::Component {
 public:
  void Awake() override { GetObject().SetActive(false); }

  void StartExplosion() {
    Show(false);
    for (const auto& puddle : _puddles) puddle->Stop();
    _explode->Play();
  }
  void Gather() { _forceField->SetActive(true); }
  void LeavePuddles() {
    for (const auto& puddle : _puddles) puddle->Play();
  }
  void Finish() {
    _explode->Stop();
    GetObject().SetActive(false);
  }

  // As it looks so many seconds after each of the three began; below 0 for what is still to come.
  void Restore(float explosion, float gathering, float puddles) {
    Show(gathering >= 0);
    for (auto* particles : GetObject().GetComponentsInChildren<Engine::ParticleSystem>())
      if (particles->IsPlaying())
        particles->Simulate(particles->GetObject().IsInside(*_forceField) ? gathering : explosion);
    _explode->Simulate(explosion);
    for (const auto& puddle : _puddles)
      if (puddles >= 0) puddle->Simulate(puddles);
  }

 private:
  void Show(bool forceField) {
    GetObject().SetActive(true);
    _forceField->SetActive(forceField);
  }

  Engine::Ref<Engine::ParticleSystem> _explode;
  std::vector<Engine::Ref<Engine::ParticleSystem>> _puddles;
  Engine::Ref<Engine::SceneObject> _forceField;

  EDITOR(QuibExplosion, Component, _explode, _puddles, _forceField)
};

}  // namespace ScenoComponents
