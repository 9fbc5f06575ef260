#pragma once
// What a tooltip says. Controls hold these models and set their keys and variables; the view that shows one calls
// `Build`, which translates it anew only after a change or in another language.

#include "core/TextUtils.h"
#include "data/Relationships.h"

namespace Data {

using Global::UI::SkillCardLocation;
using Global::UI::TooltipType;

namespace Components::Visuals {

class Tooltip {
 public:
  virtual ~Tooltip() = default;
  virtual TooltipType Type() const { return TooltipType::Simple; }

  bool dirty = true;  // set after each change
  bool active = true;
  std::string key, text;
  TextVariables vars;

  bool NeedsRebuild() const { return dirty || _builtFor != Culture::Current().locale; }
  void Build();

 protected:
  virtual void BuildInternal() {}
  std::string Translated(std::string_view textKey) const;  // empty without a key

 private:
  std::string_view _builtFor;  // locale
};

class TitleDescriptionTooltip : public Tooltip {
 public:
  TooltipType Type() const override { return TooltipType::TitleAndDescription; }

  std::string descriptionKey, descriptionText;
  Color titleColor = Color(201, 118, 103, 255) / 255.f;

 protected:
  void BuildInternal() override { descriptionText = Translated(descriptionKey); }
};

class SkillTooltip : public TitleDescriptionTooltip {
 public:
  int32_t quality = 0;
  SkillType tags{};
  float cooldown = 0;  // seconds between two attacks, told under the description; 0: it doesn't fire by itself

 protected:
  void BuildInternal() override;
};

// A skill in the player's bar: also how to sell it, by kind of control.
class PlayerSkillTooltip final : public SkillTooltip {
 public:
  TooltipType Type() const override { return TooltipType::PlayerSkill; }

  Entity eSkill;
  bool canBeSold = true;
  std::string sellInfoKey = "Skills.Tooltip.SellInfo", sellInfoText;
  std::string sellInfoKbmKey = "Skills.Tooltip.SellInfo.KBM", sellInfoKbmText;
  std::string sellInfoBinKey = "Skills.Tooltip.SellInfo.Bin", sellInfoBinText;

 protected:
  void BuildInternal() override;
};

class SkillCardTooltip final : public SkillTooltip {
 public:
  TooltipType Type() const override { return TooltipType::SkillCard; }

  SkillCardLocation location{};
  bool isLocked = false, isNew = false, isInDeck = false, canBeBought = false;
};

class SecretPanelCardTooltip final : public SkillTooltip {
 public:
  TooltipType Type() const override { return TooltipType::SecretPanelCard; }

  bool hasMaxLevel = false, hideAdditionalInfo = false, grayDescription = false;
  std::string noteKey, noteText;
  Color noteColor{};

 protected:
  void BuildInternal() override;
};

}  // namespace Components::Visuals

}  // namespace Data
