#pragma once
// Brings keys and pads to a screen: one router on the root of the screen's tree of contexts hears the input world and
// passes on what concerns the tree. It stays silent until its screen has opened, while it is locked, and while another
// screen covers it.

#include <set>

#include "data/Messages.h"
#include "ecs/World.h"
#include "engine/scene/BoundEvent.h"
#include "input/routing/AContextableComponent.h"
#include "worlds/Screens.h"

namespace InputRouting {

using Global::UI::ScreenType;

// What a screen tells those who belong to it.
class IUIScreen {
 public:
  virtual ScreenType Identity() const = 0;

 protected:
  ~IUIScreen() = default;
};

class EcsInputRouter : public AContextableComponent {
 public:
  void Awake() override;
  void OnEnable() override { _isLocked = false; }

  // Whether the screen around an object answers that action: lessons leave only those that they are about.
  static bool Answers(const SceneObject& object, int32_t action);
  // Whether keys and pads may go to that object.
  static bool LeadsTo(const SceneObject& object);

 protected:
  virtual void On(const Data::Messages::ActionPressedMessage& message) { Route(message.id, InputData::Pressed); }
  virtual void On(const Data::Messages::ActionReleasedMessage& message) { Route(message.id, InputData::Released); }
  virtual void OnScreenStateChanged(ScreenActivation action) { PublishUp(ScreenActivationData{action}); }
  virtual void OnPressesCancelled();
  void Route(int32_t action, InputData::State state);

  Norvec::World* _inputWorld = nullptr;

 private:
  template <class M, class Do>
  void Listen(Do&& act);
  template <class M, class Do>
  void ListenForScreen(Do&& act);  // messages that name this router's screen
  bool IsReplaced() const;         // by a special one on the same object
  bool IsHearing() const;
  void FollowActiveScreen(ScreenType top);

  std::vector<ScreenType> _sharesInputWith;  // screens that don't silence this one when they cover it

  ScreenType _screenType = ScreenType::None;
  bool _isActivated = false, _isLocked = false, _isNavigationLocked = false;
  bool _mayHoldPresses = false;  // some came while the screen was there, since they were last cancelled
  std::optional<ScreenType> _coveredBy;
  std::set<int32_t> _lockedInputs;
  Ref<const SceneObject> _ground;  // none: all of the screen

  EDITOR(EcsInputRouter, AContextableComponent, _sharesInputWith)
};

// For screens that begin with a show which any key skips: lets no key through until one was released, and tells of that
// release.
class SkippableEcsInputRouter final : public EcsInputRouter {
 public:
  void SetSkipped() { _isSkipped = true; }

 protected:
  void On(const Data::Messages::ActionPressedMessage& message) override;
  void On(const Data::Messages::ActionReleasedMessage& message) override;
  void OnScreenStateChanged(ScreenActivation action) override;
  void OnPressesCancelled() override;

 private:
  bool _specificKey = false;  // only this one counts
  InteractionCommands _key = InteractionCommands::Interact;
  Engine::BoundEvent<> _onSkip;

  bool _isSkipped = false;
  int32_t _pressedActionId = -1;

  EDITOR(SkippableEcsInputRouter, EcsInputRouter, _specificKey, _key, _onSkip)
};

}  // namespace InputRouting
