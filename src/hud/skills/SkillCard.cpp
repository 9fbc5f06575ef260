#include "hud/skills/SkillCard.h"

#include "assets/ContainerManager.h"
#include "assets/SkillBackgroundSpriteSet.h"
#include "core/EnumExtensions.h"
#include "engine/canvas/Palette.h"
#include "engine/scene/Needs.h"
#include "save/ProfileManager.h"
#include "ui/Hop.h"
#include "ui/tooltips/TagLines.h"

namespace Hud {

using DataAccess::AssetContainers::ContainerManager;
using DataAccess::AssetContainers::Utils::SkillBackgroundSpriteSet;
using Kind = SkillBackgroundSpriteSet::Kind;
using Save::getProfile;

static const Engine::Sprite* iconCalled(const std::optional<std::string>& name) {
  const auto& icons = ContainerManager::Icons();
  const auto* icon = name ? icons.TryGetValue("Skills", *name) : nullptr;
  return icon ? icon : icons.TryGetValue("Skills", "placeholder");
}

const Engine::Sprite* iconOf(const Database::Skill* skill) { return iconCalled(skill ? skill->icon() : std::nullopt); }
const Engine::Sprite* iconOf(const Database::Upgrade& upgrade) { return iconCalled(upgrade.icon()); }

int qualityOf(const Database::Skill* skill) { return skill ? std::max<int>(skill->quality(), 1) : 1; }

std::string nameOf(const Database::Skill& skill) {
  return Core::TextUtils::HandleKey("Skills.Name." + skill.locName().value_or(skill.name()));
}

void describe(SkillTooltip& tooltip, Database::Skill& skill) {
  const std::string name = skill.locName().value_or("");
  tooltip.key = "Skills.Name." + name;
  tooltip.descriptionKey = "Skills.Description." + skill.locDescription().value_or(name);
  tooltip.vars = skill.GetCombinedLocalizationParameters();
  tooltip.quality = skill.quality();
  tooltip.tags = skill.tags();
  tooltip.cooldown = skill.isActive() ? skill.cooldown().Get() : 0;
  tooltip.dirty = true;
}

// --- What all cards show

void BaseSkillCard::Awake() {
  if (gradientMapper) gradientMapper->Setup();
  _tooltip = std::make_shared<Data::Components::Visuals::SkillCardTooltip>();
  _tooltip->location = GetLocation();
  _tooltip->active = false;
  if (tooltipTrigger) tooltipTrigger->SetModel(_tooltip);
  if (tagsTooltipTrigger) tagsTooltipTrigger->SetModel(_tooltip);
}

void BaseSkillCard::ShowSkill(Database::Skill* skill, bool hasIcon) {
  _skill = skill;
  imgIcon->SetSprite(iconOf(skill));
  imgIcon->SetEnabled(hasIcon);
  _tooltip->active = skill;
  if (skill) describe(*_tooltip, *skill);
  ShowTags(skill);
}

void BaseSkillCard::ShowTags(bool areShown) const {
  if (!tTags) return;
  tTags->SetActive(areShown);
  if (!areShown) return;
  std::vector<std::string_view> icons;
  for (const Global::SkillType tag : _skill->TagArray())
    if (const auto icon = Core::EnumExtensions::GetTagIconName(tag); std::ranges::find(icons, icon) == icons.end())
      icons.push_back(icon);  // melee and knockback share one
  UI::showChildren(*tTags, icons.size());
  for (size_t i = 0; i < icons.size(); ++i)
    tTags->GetChild(i).GetComponent<Engine::Image>().SetSprite(ContainerManager::Icons().TryGetValue("Tags", icons[i]));
}

// --- Cards of the collection

void ACollectedCard::Awake() {
  BaseSkillCard::Awake();
  Keep(button->onHover.Subscribe([this] {
    if (!GetTooltip()->isNew || !getProfile().newUnlockedSkills.Remove(GetSkill()->GetId())) return;
    getProfile().Manager->Save(false);
    _met = GetSkill();
    ShowNew();
  }));
  Keep(button->onActive.Subscribe([this] {
    _met = nullptr;
    ShowNew();
  }));
}

void ACollectedCard::ShowNew() const {
  const bool isNew =
      GetSkill() && !GetTooltip()->isLocked && getProfile().newUnlockedSkills.Contains(GetSkill()->GetId());
  if (indicator) indicator->SetActive(isNew);
  GetTooltip()->isNew = isNew || (_met && _met == GetSkill());
}

// --- Cards on offer

void AOfferedCard::Offer(Database::Skill& skill) {
  _isOffered = true;
  GetObject().SetActive(true);
  ShowSkill(&skill);
}

void AOfferedCard::Remove() {
  _isOffered = false;
  GetObject().SetActive(false);
}

void AOfferedCard::Select() const {
  if (!IsSelected()) dynamic_cast<UI::AControl&>(*_control).TakeSelection();
}

bool AOfferedCard::IsSelected() const {
  const auto* context = dynamic_cast<UI::AControl&>(*_control).GetUIContext();
  return context && context->GetCurrent() == &_control->GetObject();
}

void AOfferedCard::SetBuyable(bool isBuyable, int reached) {
  const SkillBackgroundSpriteSet frames(isBuyable ? Kind::DeckBuilderCardHolders : Kind::DisabledCardHolders,
                                        qualityOf(GetSkill()));
  imgBackground->SetSprite(frames.active);
  _control->SetSprites(frames.states);
  gradientMapper->Render(!isBuyable);
  _cardEffect->SetLevel(reached);
}

// --- In the shop

void ShopSkillCard::Awake() {
  BaseSkillCard::Awake();
  _container = GetObject().GetComponentInParent<IShopCardContainer>();
  GetToggle().SetGroup(GetObject().GetComponentInParent<Engine::ToggleGroup>());
  Keep(GetToggle().valueChanged.Subscribe([this](bool isOn) {
    if (isOn && _container) _container->CardClicked(*this);
  }));
}

void ShopSkillCard::Offer(Database::Skill& skill) {
  AOfferedCard::Offer(skill);
  tooltipTrigger->SetModel(nullptr);  // the shop itself tells all about the chosen card
  GetToggle().transition = Engine::Transition::SpriteSwap;
  GetToggle().SetInteractable(true, UI::InteractableBits::Gameplay);
}

void ShopSkillCard::OfferLater(int level) {
  _isOffered = false;
  GetObject().SetActive(true);
  ShowSkill(nullptr, false);
  if (!_requiredTooltip) {
    _requiredTooltip = std::make_shared<UI::Tooltip>();
    _requiredTooltip->key = "Shop.LevelRequired";
  }
  _requiredTooltip->vars.insert_or_assign("level", level);
  _requiredTooltip->dirty = true;
  tooltipTrigger->SetModel(_requiredTooltip);
  imgBackground->SetSprite(SkillBackgroundSpriteSet::GetLockedSprite(Kind::DeckBuilderCardHolders, level));
  gradientMapper->Render(false);
  GetToggle().SetSprites({});  // it may have been chosen in the last run
  GetToggle().transition = Engine::Transition::None;
  GetToggle().SetInteractable(false, UI::InteractableBits::Gameplay);
  _cardEffect->SetLevel(1);
  SetLocked(false);
}

void ShopSkillCard::SetBuyable(bool isBuyable, int reached) {
  AOfferedCard::SetBuyable(isBuyable, reached);
  Engine::ControlSprites sprites = GetToggle().GetSprites();
  _checkmark->SetSprite(std::exchange(sprites.selected, nullptr));  // the chosen one is marked, and no other
  GetToggle().SetSprites(sprites);
}

static const Engine::Needs::Of<ShopSkillCard> needsOfShopSkillCard([](const Engine::Needs& needs) {
  needs.Fields({"indicator"});
});

void ShopSkillCard::SetLocked(bool isLocked) {
  if (isLocked && !indicator->IsActive()) UI::hop(*indicator, 1.8f);
  indicator->SetActive(isLocked);
}

void ShopSkillCard::OutsideBuy() {
  if (!_container || !IsOffered()) return;
  Choose();
  _container->Buy();
}

void ShopSkillCard::OutsideSwitchLock() {
  if (!_container || !IsOffered()) return;
  Choose();
  _container->SwitchLock();
}

// --- In a box

void FreeSkillsShopSkillCard::Awake() {
  BaseSkillCard::Awake();
  Keep(dynamic_cast<UI::CButton&>(*_control).clicked.Subscribe([this] {
    if (auto* container = GetObject().GetComponentInParent<IFreeSkillsContainer>()) container->CardClicked(*this);
  }));
}

void FreeSkillsShopSkillCard::Offer(Database::Skill& skill) {
  AOfferedCard::Offer(skill);
  GetTooltip()->Build();
  _txtTitle->SetText(GetTooltip()->text);
  _txtTitle->GetComponent<Engine::PaletteColour>().SetEntry(fmt::format("Quality{}", qualityOf(GetSkill())));
  _txtDescription->SetText(GetTooltip()->descriptionText);
}

void FreeSkillsShopSkillCard::SetBuyable(bool isBuyable, int reached) {
  AOfferedCard::SetBuyable(isBuyable, reached);
  GetTooltip()->canBeBought = isBuyable;
}

}  // namespace Hud
