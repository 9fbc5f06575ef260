#include "input/routing/AContextableComponent.h"

namespace ScenoComponents {

void AContextableComponent::Awake() {
  _commutator = GetComponent<SceneObjectCommutator>();
  if (!_commutator) _commutator = &GetObject().AddComponent<SceneObjectCommutator>();
  _commutator->Register(*this);
}

}  // namespace ScenoComponents
