#include "input/routing/AContextableComponent.h"

namespace InputRouting {

void AContextableComponent::Awake() {
  _commutator = &SceneObjectCommutator::For(GetObject());
  _commutator->Register(*this);
}

}  // namespace InputRouting
