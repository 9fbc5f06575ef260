#pragma once
// Shakes the camera when the game asks for it and the player's settings allow it. The strongest shake plays first; the
// time of all that are waiting runs meanwhile, and what would be over before its turn is forgotten.

#include "data/Messages.h"
#include "engine/draw/FollowCamera.h"

namespace ScenoComponents {

class CameraShake final : public Engine::Component {
 public:
  void Start() override;
  void Update() override;

 private:
  using Wish = Data::Messages::CameraShakeMessage;
  struct Shake {
    Wish wish;
    float left;  // seconds that it plays, once its turn has come
  };

  void Add(const Wish& wish);
  void Clear();
  void ShowFirst();

  Engine::OptionalRef<Engine::VirtualCamera> _virtualCamera;
  std::vector<Shake> _shakes;  // the first one plays
  bool _isAllowed = true, _isPaused = false;
  std::vector<Norvec::Subscription> _subscriptions;
  Norvec::Subscription _wishes;  // of the run

  EDITOR(CameraShake, Component, _virtualCamera)
};

}  // namespace ScenoComponents
