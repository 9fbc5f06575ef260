#pragma once
// Cameras that follow and shake. A virtual camera says how things should be seen: whom to follow, how close, how calm.
// The brain stands on the object of the real camera and makes it follow the virtual one that is live: of the enabled
// ones that with the highest priority, and among equals the one enabled last. When another takes over, the brain
// blends.

#include "engine/draw/Camera.h"

namespace Engine {

class VirtualCamera : public Component {
 public:
  float orthographicSize = 180;
  int priority = 0;
  OptionalRef<SceneObject> follow;
  glm::vec2 deadZone{0};  // where the followed one may move without the camera, in parts of the picture
  float damping = 0;      // seconds that it takes to follow most of a way
  float distance = 300;   // to whom it follows

  // Shaking, in the world's units and times a second.
  float amplitudeGain = 0;
  float frequencyGain = 0;

  void Snap();  // stands where it should at once

  void OnEnable() override;
  void OnDisable() override;

  EDITOR(VirtualCamera, Component, orthographicSize, priority, follow, deadZone, damping, distance, amplitudeGain,
         frequencyGain)

 private:
  friend class CameraBrain;
  glm::vec3 GetTarget() const;
  void Follow(float seconds, float aspect);
};

class CameraBrain : public Component {
 public:
  static constexpr std::string_view anyCamera = "**ANY CAMERA**";
  struct Blend {
    std::string from, to;  // names of the cameras' objects, or any camera
    float time = 0;
  };
  float defaultBlend = 1;           // seconds
  std::vector<Blend> customBlends;  // the first that matches counts

  static CameraBrain* GetActive();
  VirtualCamera* GetLive() const { return _live.Get(); }
  float GetBlendTime(std::string_view from, std::string_view to) const;  // names of the cameras' objects
  bool IsBlending() const { return _blendTime < _blendLength; }

  // Moves the camera, once a frame: at the latest after all updates, but sooner for those who put something on the
  // screen over things in the world. These have to stand where the frame shows them by then.
  void Follow();
  // Shows at once what the live camera sees now, and doesn't follow any more in this frame.
  void Cut();
  // How far the picture is from where it would be at rest.
  glm::vec3 GetShake() const { return _shake; }

  void OnEnable() override;
  void OnDisable() override;
  void LateUpdate() override { Follow(); }

  EDITOR(CameraBrain, Component, defaultBlend, customBlends)

 private:
  struct View {
    glm::vec3 position{0};
    glm::quat rotation{1, 0, 0, 0};
    float orthographicSize = 0;
  };

  uint64_t _frame = 0;  // the last one it moved in
  Ref<VirtualCamera> _live;
  std::string _liveName;  // it may be gone when the next one takes over
  View _shown;            // without shaking
  View _from;             // what the blend began with
  glm::vec3 _shake{0};
  float _blendTime = 0, _blendLength = 0;
};

}  // namespace Engine
