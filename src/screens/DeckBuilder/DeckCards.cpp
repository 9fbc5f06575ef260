#include "screens/DeckBuilder/DeckCards.h"

#include "assets/SkillBackgroundSpriteSet.h"
#include "save/ProfileManager.h"
#include "screens/UnlockText.h"

namespace Screens {

using DataAccess::AssetContainers::Utils::SkillBackgroundSpriteSet;
using Global::UI::SelectionState;
using Save::getProfile;

void PanelSkillCard::Awake() {
  ACollectedCard::Awake();
  Keep(button->onHover.Subscribe([this] { ShowNew(); }));  // another card of that skill may have been looked at
  _container = GetObject().GetComponentInParent<ICardContainer>();
  Keep(button->clicked.Subscribe([this] {
    if (_container && GetSkill() && _state != CardState::Locked) _container->CardClicked(*GetSkill());
  }));
}

// A card that shows all this already can be pressed meanwhile. On any other a click does something else from now on.
void PanelSkillCard::Render(Database::Skill& skill, CardState state) {
  const int points = getProfile().rewardsPoints;
  if (GetSkill() == &skill && _state == state && _points == points) return ShowNew();
  button->Renew();
  _state = state;
  _points = points;
  const bool isLocked = state == CardState::Locked;
  ShowSkill(&skill, !isLocked);
  const SkillBackgroundSpriteSet frames(SkillBackgroundSpriteSet::Kind::DeckBuilderCardHolders, Hud::qualityOf(&skill));
  imgBackground->SetSprite(isLocked                     ? frames.locked
                           : state == CardState::InDeck ? frames.states.pressed
                                                        : frames.active);
  button->SetSprites(isLocked                     ? frames.lockedStates
                     : state == CardState::InDeck ? frames.disabledStates
                                                  : frames.states);
  button->SetCursor(isLocked ? UI::CursorType::Default : UI::CursorType::Pointer);
  gradientMapper->Render(state != CardState::Free);
  if (_inDeckMark) _inDeckMark->SetActive(state == CardState::InDeck);
  if (_lockedMark) _lockedMark->SetActive(isLocked);
  MoveParts();

  auto& tooltip = *GetTooltip();
  tooltip.isInDeck = state == CardState::InDeck;
  tooltip.isLocked = isLocked;
  if (isLocked) ExplainLock();
  ShowNew();
  tooltipTrigger->TryShowTooltip();
}

void PanelSkillCard::ExplainLock() const {
  Database::Reward* reward = nextRewardWith(*GetSkill(), _points);
  auto& tooltip = *GetTooltip();
  tooltip.descriptionKey = !reward           ? "DeckBuilder.Locked.Description"
                           : reward->skill() ? "DeckBuilder.Locked.Reward"
                                             : "DeckBuilder.Locked.RewardPool";
  tooltip.cooldown = 0;
  if (reward) tooltip.vars.insert_or_assign("points", reward->threshold() - _points);
}

// What lies on the card goes up and down with its frame.
void PanelSkillCard::MoveParts() const {
  struct Heights {
    float normal, highlighted, pressed;
  };
  static constexpr Heights HEIGHTS[] = {{0, 2, -1}, {-1, 0, -1}, {-1, 0, 0}};  // by state
  const Heights& heights = HEIGHTS[static_cast<size_t>(_state)];
  for (auto* part : GetObject().GetComponentsInChildren<UI::CButtonLocalPosition>(true)) {
    part->Set(SelectionState::Normal, {0, heights.normal, 0});
    part->Set(SelectionState::Highlighted, {0, heights.highlighted, 0});
    part->Set(SelectionState::Pressed, {0, heights.pressed, 0});
  }
}

// --- In the deck

void DeckSkillCard::Awake() {
  PanelSkillCard::Awake();
  InputRouting::SceneObjectCommutator::For(GetObject()).Register(*this);
  ShowFilter();
}

void DeckSkillCard::Render(Database::Skill& skill) {
  PanelSkillCard::Render(skill, CardState::Free);
  ShowFilter();
}

bool DeckSkillCard::On(KeyUpdatedData& data) {
  _currentKey = data.currentKey;
  ShowFilter();
  return false;
}

void DeckSkillCard::ShowFilter() const {
  filteredImage->SetActive(_currentKey != SkillType::None && HasTags(_currentKey));
}

// --- Empty places

void DeckSlot::Render(int quality) {
  const auto index = static_cast<size_t>(quality);
  imgBackground->SetSprite(_backgrounds.at(index));
  imgIcon->SetSprite(_icons.at(index));
  const Engine::Sprite* selected = _selectedBackgrounds.at(index);
  button->SetSprites({.highlighted = selected, .pressed = selected, .selected = selected});
  _tooltip->Set(quality == 0 ? "DeckBuilder.Tooltip.EmptySlot2" : "DeckBuilder.Tooltip.EmptySlot1");
}

}  // namespace Screens
