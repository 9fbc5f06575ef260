#include "data/Tooltips.h"

namespace Data::Components::Visuals {

void Tooltip::Build() {
  if (!NeedsRebuild()) return;
  text = Translated(key);
  BuildInternal();
  dirty = false;
  _builtFor = Culture::Current().locale;
}

std::string Tooltip::Translated(std::string_view textKey) const {
  return textKey.empty() ? "" : TextUtils::HandleKey(textKey, &vars);
}

void SkillTooltip::BuildInternal() {
  TitleDescriptionTooltip::BuildInternal();
  const TextVariables variables{{"cooldown", cooldown}};
  if (cooldown > 0) descriptionText += "\n" + TextUtils::HandleKey("Skills.Cooldown", &variables);
}

void PlayerSkillTooltip::BuildInternal() {
  SkillTooltip::BuildInternal();
  sellInfoText = Translated(sellInfoKey);
  sellInfoKbmText = Translated(sellInfoKbmKey);
  sellInfoBinText = Translated(sellInfoBinKey);
}

void SecretPanelCardTooltip::BuildInternal() {
  SkillTooltip::BuildInternal();
  noteText = Translated(noteKey);
}

}  // namespace Data::Components::Visuals
