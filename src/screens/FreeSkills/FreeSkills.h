#pragma once
// A box with one, three or five cards for free. It jumps in, bursts at the player's first press, and shows what it
// holds: the cards are taken one by one or all at once, and those that stay are paid for.

#include "hud/skills/SkillCard.h"
#include "hud/skills/Skills.h"
#include "ui/kit/LocalizedText.h"

namespace Screens {

using Engine::Ref;
using Engine::SceneObject;
using Hud::FreeSkillsShopSkillCard;
using Systems::ShopManager;

class FreeSkills final : public Engine::Component, public Hud::IFreeSkillsContainer {
 public:
  void SetRun(Norvec::World* game);  // none between runs
  void Open();
  bool ShowsCards() const { return _stage == Stage::Open; }
  // The player's next press while it opens: the stars come, then the cards.
  void GoOn();
  void CardClicked(FreeSkillsShopSkillCard& card) override;
  void TakeAll();

  Engine::Event<int> Shown;  // its cards, and how many places it has

  void Awake() override;

 private:
  enum class Stage { Closed, Opening, Stars, Open };
  void ShowPanel();
  bool Take(size_t slot);
  void Refresh();
  void SelectNearest(size_t slot);

  Ref<SceneObject> _panel, _tCards;  // places, each with its card
  Ref<SceneObject> _curtain, _hint;  // takes all presses while it opens; asks for the first one
  Ref<UI::ImageClips> _box, _glow;
  Ref<UI::CButton> _takeAllButton, _closeButton;  // the latter of the screen
  Ref<UI::LocalizedText> _rest;                   // what cards that stay are worth
  Ref<Hud::Skills> _skills;

  std::vector<Ref<FreeSkillsShopSkillCard>> _cards;  // by slot
  ShopManager* _manager = nullptr;
  Norvec::Subscription _reordered;
  Stage _stage = Stage::Closed;
  size_t _size = 0;

  EDITOR(FreeSkills, Component, _panel, _tCards, _curtain, _hint, _box, _glow, _takeAllButton, _closeButton, _rest,
         _skills)
  BINDABLE(FreeSkills, Component, GoOn, TakeAll)
};

}  // namespace Screens
