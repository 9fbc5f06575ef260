#pragma once
// Tells the last level's story: the game stops for a short scene when the boss arrives, when he rises in his third,
// fourth and fifth shape, and when he falls for good. The run remembers how far the story has come, so that a restored
// one goes on with what is left of it.

#include "ecs/EntityContainers.h"
#include "engine/draw/FollowCamera.h"
#include "tutorial/ATutorialRoot.h"

namespace Tutorials {

using Global::FinalScenesKind;
using Global::Units::UnitClass;

class DialogueRoot final : public ATutorialRootOf<FinalScenesKind> {
 public:
  void Update() override;

  // Brings the camera close to whoever stands there, or back to the player; both take some seconds.
  void BlendTo(glm::vec3 place);
  void BlendBack() { _virtualCamera->GetObject().SetActive(false); }
  float GetZoom() const;  // how much larger things are now than in the fight
  float GetBlendInTime() const;
  float GetBlendOutTime() const;

 private:
  void OnGameWorld(Norvec::World* game) override;
  void SubscribeNextTutorial() override {}
  bool CouldStartTutorial(FinalScenesKind kind) override;
  void OnTutorialDeactivated(bool isCompleted) override;

  Ref<Engine::VirtualCamera> _virtualCamera;
  glm::vec2 _offset{0};  // of whom it shows from the middle of the picture, in interface pixels
  float _zoom = 2;

  Ref<Engine::VirtualCamera> _playersCamera;
  std::unique_ptr<Norvec::EntitySet> _bosses;  // in the last level only

  EDITOR(DialogueRoot, ATutorialRoot, _tutorials, _virtualCamera, _offset, _zoom)
};

}  // namespace Tutorials
