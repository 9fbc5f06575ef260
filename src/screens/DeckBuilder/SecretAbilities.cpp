#include "screens/DeckBuilder/SecretAbilities.h"

#include "assets/ContainerManager.h"
#include "core/EnumExtensions.h"
#include "core/RND.h"
#include "core/TextUtils.h"
#include "engine/canvas/Palette.h"
#include "save/Decks.h"
#include "save/ProfileManager.h"
#include "ui/Hop.h"
#include "worlds/WorldManager.h"

namespace Screens {

using DataAccess::AssetContainers::ContainerManager;
using Database::Skill;
using Managers::WorldManager;
using Save::getProfile;

// --- One of them

void Ability::Awake() {
  AContextableComponent::Awake();
  _tooltip = std::make_shared<Data::Components::Visuals::SecretPanelCardTooltip>();
  _trigger->SetModel(_tooltip);
}

void Ability::Setup(Database::SkillUnlock& row, int frameKind) {
  _frameKind = frameKind;
  _skill = row.PlatformSkill();
  for (Database::Unlock* unlock : row.unlocks().value_or(std::vector<Database::Unlock*>())) {
    const Condition condition{unlock->GetEnum<SkillType>("tag", SkillType::None), unlock->GetInt("count")};
    if (condition.tag != SkillType::None && condition.count > 0) _conditions.push_back(condition);
  }
}

const Engine::Sprite* Ability::Holder(std::string_view look) const {
  return ContainerManager::Icons().TryGetValue("Decbuilder/SecretPanel/holders",
                                               fmt::format("holder-{}-{}", _frameKind, look));
}

bool Ability::IsUnlocked() const { return getProfile().unlockedSecretSkills.Contains(_skill->GetId()); }

bool Ability::On(DeckChangedData& data) {
  int missing = 0;
  for (const auto& [tag, count] : _conditions) missing += std::max(count - Save::Decks::countWith(data.deck, tag), 0);
  Show(missing == 0);
  Explain(missing);
  return false;
}

void Ability::Show(bool hasEnoughCards) const {
  const bool isUnlocked = IsUnlocked();
  _icon->SetSprite(isUnlocked ? ContainerManager::Icons().TryGetValue("SecretSkills", _skill->icon().value_or(""))
                              : Hud::iconOf(nullptr));
  _icon->colour.a = isUnlocked ? 1 : 0.3f;
  _frame->SetSprite(Holder(isUnlocked && hasEnoughCards ? "hover-enough-cards" : "default"));
  const Engine::Sprite* marked = Holder(!isUnlocked      ? "hover-locked"
                                        : hasEnoughCards ? "hover-enough-cards"
                                                         : "hover-unlocked");
  _button->SetSprites({.highlighted = marked, .pressed = marked, .selected = marked});
  for (size_t i = 0; i < _tagsContainer->GetChildren().size(); ++i) {
    SceneObject& image = _tagsContainer->GetChild(i);
    image.SetActive(i < _conditions.size());
    if (i >= _conditions.size()) continue;
    const std::string_view tag =
        isUnlocked ? Core::EnumExtensions::GetTagIconName(_conditions[i].tag) : std::string_view("locked-tag");
    image.GetComponent<Engine::Image>().SetSprite(ContainerManager::Icons().TryGetValue(
        "Decbuilder/SecretPanel/tags", fmt::format("{}-{}", hasEnoughCards ? "activated" : "unactive", tag)));
  }
}

void Ability::Explain(int missing) {
  Hud::describe(*_tooltip, *_skill);
  _tooltip->tags = SkillType::None;
  const bool isUnlocked = IsUnlocked();
  int needed = 0;
  for (const Condition& condition : _conditions) {
    needed += condition.count;
    if (isUnlocked) _tooltip->tags |= condition.tag;
  }
  if (!isUnlocked) {
    _tooltip->descriptionKey = "SecretSkills.Locked";
    _tooltip->cooldown = 0;
  }
  _tooltip->vars.insert_or_assign("neededCount", needed);
  _tooltip->hideAdditionalInfo = _tooltip->grayDescription = !isUnlocked;
  _tooltip->vars.insert_or_assign("missingCount", missing);
  _tooltip->noteKey = missing > 0 ? "SecretSkills.MissingCards" : "SecretSkills.EnoughCards";
  _tooltip->noteColor = Engine::Palette::colour(missing > 0 ? "text_accent" : "upgrade_active");
}

// --- All of them

void AbilitiesTable::Awake() {
  AContextableComponent::Awake();
  auto frames = Core::RND::Random::Seeded(15);  // irregular, but each keeps its own from one visit to the next
  Database::SkillUnlock::ForEachEntity([&](Database::SkillUnlock& row) {
    const Skill* skill = row.PlatformSkill();
    if (!skill || skill->level() != 1) return;
    _abilities.emplace_back(&Engine::Instantiate(*_abilityTemplate, &GetObject()).GetComponent<Ability>());
    _abilities.back()->Setup(row, frames.Next(1, 4));
  });
}

bool AbilitiesTable::On(DeckChangedData&) {
  const auto found =
      std::ranges::count_if(_abilities, [](const Ref<Ability>& ability) { return ability->IsUnlocked(); });
  const Core::TextVariables numbers{{"current", found}, {"total", _abilities.size()}};
  _counter->SetText(Core::TextUtils::HandleKey("SecretSkills.Found", &numbers));
  const bool isLearning = WorldManager::GetWorld(Global::Worlds::INPUT)->Has<Global::TutorialKind>();
  if (found > 0 && !isLearning && !getProfile().secretPanelFirstUnlockTriggered) GreetFirst();
  return false;
}

void AbilitiesTable::GreetFirst() const {
  for (const Ref<Ability>& ability : _abilities)
    if (ability->IsUnlocked()) UI::hop(ability->GetObject(), 1.6f, 0.3f);
  getProfile().secretPanelFirstUnlockTriggered = true;
  Save::trySave(getProfile());
}

}  // namespace Screens
