#pragma once
// What is seen under the player's creature while it explodes: the blast, the field that pulls its drops together, and
// the puddles that they leave. Each plays when its object becomes active.

#include "engine/scene/SceneObject.h"

namespace ScenoComponents {

class QuibExplosion final : public Engine::Component {
 public:
  void Awake() override { GetObject().SetActive(false); }

  void StartExplosion() { Show(true, false, false); }
  void Gather() { Show(true, true, false); }
  void LeavePuddles() { Show(true, true, true); }
  void Finish() { GetObject().SetActive(false); }

 private:
  void Show(bool blast, bool forceField, bool puddles) {
    GetObject().SetActive(blast);
    if (_explode) _explode->SetActive(blast);
    if (_forceField) _forceField->SetActive(forceField);
    for (const auto& puddle : _puddles)
      if (puddle) puddle->SetActive(puddles);
  }

  Engine::Ref<Engine::SceneObject> _explode, _forceField;
  std::vector<Engine::Ref<Engine::SceneObject>> _puddles;

  EDITOR(QuibExplosion, Component, _explode, _forceField, _puddles)
};

}  // namespace ScenoComponents
