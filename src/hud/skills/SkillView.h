#pragma once
// One of the player's skill cards in a bar: its icon, its level, and how long until it is ready.

#include "database/Tables.h"
#include "ecs/Entity.h"
#include "engine/canvas/Text.h"
#include "ui/kit/DynamicLooks.h"

namespace Hud {

using Engine::Ref;
using Engine::SceneObject;
using Norvec::Entity;

class SkillView : public Engine::Component {
 public:
  Entity GetCard() const { return _card; }  // none while it is empty
  const Engine::Image& GetIcon() const { return *_icon; }
  const Engine::Text& GetLevel() const { return *_level; }

  void Show(Entity card, bool isStashed);  // none: it is empty
  void ShowCooldown() const;

 protected:
  virtual void OnCardChanged(Database::Skill*) {}  // none: it is empty now

 private:
  Ref<Engine::Image> _icon, _cooldown;
  Ref<Engine::Text> _level;
  Ref<UI::GradientMapper> _gradientMapper;  // makes it grey
  std::array<glm::vec4, 3> _levelColours{glm::vec4(1), glm::vec4(1), glm::vec4(1)};

  Entity _card;
  bool _isStashed = false;
  EDITOR(SkillView, Component, _icon, _cooldown, _level, _gradientMapper, _levelColours)
};

}  // namespace Hud
