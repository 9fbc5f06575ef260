#pragma once
// The secret skills that the player's other skills have brought him, in the order in which they came. In the shop they
// also tell how to get their next level.

#include "ecs/EntityContainers.h"
#include "hud/PickupWords.h"
#include "hud/skills/Skills.h"

namespace Hud {

// What has to be fulfilled for a secret skill; none: nothing brings it.
Database::Unlock* unlockOf(const Database::Skill& secret);

class SecretSkillView final : public Engine::Component {
 public:
  // `next` is what its next level still wants; none: nothing.
  void Show(Database::Skill& skill, Database::Unlock* next);
  void Welcome();  // in a burst

 private:
  void Explain(Database::Skill& skill, Database::Unlock* next);

  Ref<Engine::Image> _icon;
  Ref<Engine::Text> _level;
  Ref<UI::ImageClips> _effect;
  OptionalRef<UI::TooltipTrigger> _tooltipTrigger;  // none: it is only looked at
  std::shared_ptr<Data::Components::Visuals::SecretPanelCardTooltip> _tooltip;
  EDITOR(SecretSkillView, Component, _icon, _level, _effect, _tooltipTrigger)
};

class SecretSkills final : public Engine::Component {
 public:
  void Start() override;

 private:
  void OnNewRun(Norvec::World* game);
  SecretSkillView& Show(Entity skill);
  void Announce(Entity skill);
  Database::Unlock* FindOpen(const Database::Skill& secret) const;

  Ref<SceneObject> _template, _container;
  Ref<SceneObject> _panel;  // is there only with a skill in it
  // What tells of a new one: in the shop the cards that have brought it, and in the fight the player's creature.
  OptionalRef<Skills> _cards;
  OptionalRef<PickupWords> _words;

  std::map<std::string, Ref<SecretSkillView>> _views;  // by the skill's name
  std::string _news;                                   // names of all that came in that frame
  uint64_t _newsFrame = 0;
  std::unique_ptr<Norvec::EntitySortedSet<Data::Components::SortingOrder>> _skills;
  std::unique_ptr<Norvec::EntitySet> _open;  // conditions that aren't met yet
  std::array<Norvec::Subscription, 2> _changes;
  EDITOR(SecretSkills, Component, _template, _container, _panel, _cards, _words)
};

}  // namespace Hud
