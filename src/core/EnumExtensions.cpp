/*
 * Finds the names of pictures: a tag's in a fixed table, a unit class's by rewriting the name of
 * its member.
 */
#include "core/EnumExtensions.h"

namespace Core::EnumExtensions {

using Global::SkillType;

std::string_view GetTagIconName(SkillType tag) {
  static constexpr std::pair<SkillType, std::string_view> NAMES[] = {
      {SkillType::Shot, "firearm"},  {SkillType::Linear, "directed"},     {SkillType::Targeted, "homing"},
      {SkillType::Ice, "ice"},       {SkillType::Fire, "fire"},           {SkillType::Aoe, "aoe"},
      {SkillType::Summon, "summon"}, {SkillType::Passive, "passive"},     {SkillType::Curse, "curse"},
      {SkillType::Darkness, "dark"}, {SkillType::Food, "food"},           {SkillType::Satelite, "satelite"},
      {SkillType::Chaos, "chaos"},   {SkillType::Shotgun, "shotgun"},     {SkillType::Pierce, "pierce"},
      {SkillType::Money, "money"},   {SkillType::Boomerang, "boomerang"}, {SkillType::Electric, "electricity"},
      {SkillType::Random, "random"},
  };
  // Compares the whole value, so Ice and Fire together, 8 + 16 = 24, match neither and fall
  // through to the shared name, as Knockback does.
  for (const auto& [known, name] : NAMES)
    if (known == tag) return name;
  return "evolution";
}

std::string GetAvatarName(Global::UnitClass unitClass) {
  std::string name;
  // A hyphen goes before each capital but a leading one, and digits stay as they are: CatBot gives
  // "cat-bot" and Vakar2 gives "vakar2".
  for (const char letter : Engine::enumName(unitClass)) {
    const bool isUpper = letter >= 'A' && letter <= 'Z';
    if (isUpper && !name.empty()) name += '-';
    name += isUpper ? static_cast<char>(letter - 'A' + 'a') : letter;
  }
  return name;
}

}  // namespace Core::EnumExtensions
