#include "screens/DeckBuilder/FilterControls.h"

#include "assets/ContainerManager.h"
#include "core/EnumExtensions.h"
#include "engine/canvas/Palette.h"
#include "save/ProfileManager.h"
#include "ui/kit/TooltipTrigger.h"

namespace Screens {

using DataAccess::AssetContainers::ContainerManager;
using Save::getProfile;
using UI::InteractableBits;

// --- What all follow

void AFilterFollower::Awake() {
  AContextableComponent::Awake();
  const auto ask = [this]() -> Engine::Routine {
    co_await Engine::Wait::frame();
    TagRegisterData question{&GetCommutator()};
    PublishUp(question);
    _cards = question.tagCache;
  };
  Engine::Routine::Start(this, ask, Engine::Segment::RealTime);
}

bool AFilterFollower::On(KeyUpdatedData& data) {
  _currentKey = data.currentKey;
  ShowFilter();
  return false;
}

bool AFilterFollower::On(OptionsUpdatedData& data) {
  _hideLocked = data.hideLocked;
  ShowFilter();
  return false;
}

std::vector<RowId> AFilterFollower::GetPassing(SkillType more) const {
  if (!_cards) return {};
  std::vector<RowId> passing = _cards->GetData(_currentKey | more);
  if (_hideLocked) std::erase_if(passing, [](const RowId& id) { return !getProfile().unlockedSkills.Contains(id); });
  return passing;
}

// --- Tags

void FilterTag::Awake() {
  AFilterFollower::Awake();
  Keep(_button->clicked.Subscribe([this] { OnClick(); }));
}

void FilterTag::SetTag(SkillType tag) {
  _tag = tag;
  GetComponent<UI::LocalizedTooltip>().Set(fmt::format("Tags.Name.{}", Engine::enumName(tag)));
}

bool FilterTag::IsOn() const {
  return _tag == SkillType::None ? _currentKey == SkillType::None : has(_currentKey, _tag);
}

void FilterTag::OnClick() const {
  if (_tag == SkillType::None) {
    PublishUp(FilterChangeData{FilterChangeData::FilterRemoved, SkillType::Any});
  } else {
    PublishUp(FilterChangeData{IsOn() ? FilterChangeData::FilterRemoved : FilterChangeData::FilterAdded, _tag});
  }
}

void FilterTag::ShowFilter() {
  const bool isOn = IsOn();
  const size_t count = _tag == SkillType::None ? 0 : GetPassing(_tag).size();
  const bool canBeUsed = isOn || count > 0 || _tag == SkillType::None;
  _chosen->SetActive(isOn);
  _button->SetInteractable(canBeUsed, InteractableBits::Gameplay);
  _counter->GetComponent<Engine::PaletteColour>().SetEntry(isOn        ? "txt_btn_mm_hover"
                                                           : canBeUsed ? "text_active"
                                                                       : "text_disabled");
  if (_tag == SkillType::None) return;
  _counter->SetText(fmt::format("{}", count));
  const std::string_view look = isOn ? "selected" : canBeUsed ? "default" : "disabled";
  _icon->SetSprite(ContainerManager::Icons().TryGetValue(
      "TooltipTags", fmt::format("{}-{}", look, Core::EnumExtensions::GetTagIconName(_tag))));
}

void TagsTable::Awake() {
  for (const SkillType tag : TagFilterCache::GetTags())
    Engine::Instantiate(*_tagTemplate, &GetObject()).GetComponent<FilterTag>().SetTag(tag);
}

// --- What is locked

void HideOption::Awake() {
  AFilterFollower::Awake();
  Keep(GetComponent<UI::CToggle>().valueChanged.Subscribe([this](bool isOn) {
    if (isOn != _hideLocked) PublishUp(OptionsUpdatedData{isOn});
  }));
}

void HideOption::ShowFilter() {
  const auto isUnlocked = [](const RowId& id) { return getProfile().unlockedSkills.Contains(id); };
  GetObject().SetActive(!std::ranges::all_of(getProfile().allSkills, isUnlocked));
  const bool leavesSome = _hideLocked || std::ranges::any_of(GetPassing(), isUnlocked);
  GetComponent<UI::CToggle>().SetInteractable(leavesSome, InteractableBits::Gameplay);
}

}  // namespace Screens
