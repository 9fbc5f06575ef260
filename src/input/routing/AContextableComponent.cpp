#include "input/routing/AContextableComponent.h"

namespace ScenoComponents {

void AContextableComponent::Awake() {
  _commutator = &SceneObjectCommutator::For(GetObject());
  _commutator->Register(*this);
}

}  // namespace ScenoComponents
