#pragma once
// The track that players climb between runs. Points carry the creature along a pipe, past milestones that hold skills;
// whatever it has passed is the player's for good.

#include "database/RewardRecord.h"
#include "engine/scene/Keyframes.h"
#include "screens/Rewards/RewardCards.h"
#include "ui/kit/KeyScrolls.h"

namespace Screens {

// A milestone: one skill that everybody can see, or some that are a secret until they are reached.
class Reward final : public Engine::Component {
 public:
  void Setup(const Database::Reward& row);
  int GetThreshold() const { return _reward->threshold; }
  // At once, as it stands with so many points.
  void Render(int points);
  // While the creature passes; false when it was open already.
  bool Open();

 private:
  Ref<SceneObject> cards;  // its children are as many as a reward may hold
  Ref<Engine::Text> txtThreshold;
  Ref<Engine::KeyframeController> animFront;

  std::unique_ptr<Database::DTO::Reward> _reward;
  bool _isOpen = false;

  EDITOR(Reward, Component, cards, txtThreshold, animFront)
};

class Rewards final : public InputRouting::AContextableComponent,
                      public InputRouting::IComponent<InputRouting::BecomeActiveData> {
 public:
  void Setup();
  // At once, with the creature in the middle of the view.
  void Render(int points);
  // From one number of points to another; the view follows.
  Engine::Tween Animate(int from, int to, float seconds);
  void OnScroll(glm::vec2);  // what stands behind the track moves less than it
  // Follows who chooses a card by keys.
  bool On(InputRouting::BecomeActiveData& selection) override;

 private:
  float PlaceOf(float points) const;
  void MoveTo(float points, float share);

  Ref<SceneObject> _template, _milestones;
  Ref<Engine::ScrollView> _scroll;
  Ref<UI::DiscreteKeyScroll> _keyScroll;
  Ref<Engine::Rect> parallaxBack, parallaxFront;  // the farther and the nearer layer behind the track
  Ref<Engine::Rect> _pipe, _juice, tQuib;
  Ref<Engine::Text> _txtPoints, _txtNext;  // where the creature is, and how far it is from there to the next milestone

  std::vector<Ref<Reward>> _views;

  EDITOR(Rewards, AContextableComponent, _template, _milestones, _scroll, _keyScroll, parallaxBack, parallaxFront,
         _pipe, _juice, tQuib, _txtPoints, _txtNext)
  BINDABLE(Rewards, AContextableComponent, OnScroll)
};

}  // namespace Screens
