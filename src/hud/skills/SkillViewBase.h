#pragma once
// One of the player's skill cards in a bar: its icon on a frame of its quality, its level, and how long until it is
// ready.

#include "database/Tables.h"
#include "ecs/Entity.h"
#include "engine/canvas/Text.h"
#include "ui/kit/DynamicLooks.h"

namespace Hud {

using Engine::OptionalRef;
using Engine::Ref;
using Engine::SceneObject;
using Norvec::Entity;

class SkillViewBase : public Engine::Component {
 public:
  Entity GetCard() const { return _card; }  // none while it is empty

  void Show(Entity card, bool isStashed);  // none: it is empty
  void ShowCooldown() const;
  void ShowProgress(float part) const { _cooldown->fillAmount = std::clamp(part, 0.f, 1.f); }  // towards its sale

 protected:
  virtual void OnCardChanged(Database::Skill*) {}  // none: it is empty now

  Ref<Engine::Image> _frame, _icon, _cooldown;
  Ref<Engine::Text> _level;
  Ref<UI::GradientMapper> _gradientMapper;  // makes it grey
  std::array<glm::vec4, 3> _levelColours{glm::vec4(1), glm::vec4(1), glm::vec4(1)};

 private:
  Entity _card;
  bool _isStashed = false;
  EDITOR(SkillViewBase, Component, _frame, _icon, _cooldown, _level, _gradientMapper, _levelColours)
};

// Only to be looked at.
class SkillViewHUD final : public SkillViewBase {
  EDITOR(SkillViewHUD, SkillViewBase)
};

}  // namespace Hud
