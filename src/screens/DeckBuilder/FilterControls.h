#pragma once
// The controls that narrow down the cards: a button for each tag, which tells how many cards would be left with it, and
// a switch that hides what hasn't been found yet. They and the cards follow the same choice.

#include "engine/canvas/Text.h"
#include "screens/DeckBuilder/TagFilter.h"
#include "ui/kit/CToggle.h"

namespace Screens {

class AFilterFollower : public InputRouting::AContextableComponent,
                        public InputRouting::IComponent<KeyUpdatedData, OptionsUpdatedData> {
 public:
  void Awake() override;
  bool On(KeyUpdatedData& data) override;
  bool On(OptionsUpdatedData& data) override;

 protected:
  virtual void ShowFilter() = 0;  // after each change of the choice
  // The cards that pass, and have those tags besides.
  std::vector<RowId> GetPassing(SkillType more = SkillType::None) const;

  SkillType _currentKey = SkillType::None;
  bool _hideLocked = false;

 private:
  TagFilterCache* _cards = nullptr;
};

// Without a tag it stands for all cards.
class FilterTag final : public AFilterFollower {
 public:
  void SetTag(SkillType tag);
  void Awake() override;

 protected:
  void ShowFilter() override;

 private:
  bool IsOn() const;
  void OnClick() const;

  UI::Ref<UI::CButton> _button;
  UI::Ref<Engine::Image> _icon;
  UI::Ref<Engine::Text> _counter;
  UI::Ref<UI::SceneObject> _chosen;  // marks it
  SkillType _tag = SkillType::None;
  EDITOR(FilterTag, AFilterFollower, _button, _icon, _counter, _chosen)
};

// Places one button for each tag after those that are there.
class TagsTable final : public Engine::Component {
 public:
  void Awake() override;

 private:
  UI::Ref<UI::SceneObject> _tagTemplate;
  EDITOR(TagsTable, Component, _tagTemplate)
};

// Stands on a toggle, which is there as long as something is locked. It can't hide all cards that pass.
class HideOption final : public AFilterFollower {
 public:
  void Awake() override;

 protected:
  void ShowFilter() override;
  EDITOR(HideOption, AFilterFollower)
};

}  // namespace Screens
