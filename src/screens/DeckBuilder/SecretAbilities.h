#pragma once
// The secret skills: which tags each asks for, and whether the shown deck has enough cards of them. What hasn't been
// found yet keeps its secret.

#include "engine/canvas/Text.h"
#include "screens/DeckBuilder/DeckCards.h"

namespace Screens {

class Ability final : public InputRouting::AContextableComponent, public InputRouting::IComponent<DeckChangedData> {
 public:
  void Setup(Database::SkillUnlock& row, int frameKind);
  bool IsUnlocked() const;

  void Awake() override;
  bool On(DeckChangedData& data) override;

 private:
  struct Condition {
    SkillType tag;
    int count;
  };
  const Engine::Sprite* Holder(std::string_view look) const;
  void Show(bool hasEnoughCards) const;
  void Explain(int missing);

  Ref<Engine::Image> _icon, _frame;
  Ref<SceneObject> _tagsContainer;  // an image for each condition
  Ref<UI::CButton> _button;
  Ref<UI::TooltipTrigger> _trigger;

  Database::Skill* _skill = nullptr;
  std::vector<Condition> _conditions;
  int _frameKind = 1;  // of three
  std::shared_ptr<Data::Components::Visuals::SecretPanelCardTooltip> _tooltip;
  EDITOR(Ability, AContextableComponent, _icon, _frame, _tagsContainer, _button, _trigger)
};

class AbilitiesTable final : public InputRouting::AContextableComponent,
                             public InputRouting::IComponent<DeckChangedData> {
 public:
  void Awake() override;
  bool On(DeckChangedData& data) override;

 private:
  void GreetFirst() const;

  Ref<SceneObject> _abilityTemplate;
  Ref<Engine::Text> _counter;  // found ones of all
  std::vector<Ref<Ability>> _abilities;
  EDITOR(AbilitiesTable, AContextableComponent, _abilityTemplate, _counter)
};

}  // namespace Screens
