#include "screens/DeckBuilder/TagFilter.h"

#include "save/ProfileManager.h"

namespace Screens {

using InputRouting::Handleable;

// --- The cards

const std::vector<SkillType>& TagFilterCache::GetTags() {
  static const std::vector<SkillType> tags = [] {
    using enum SkillType;
    constexpr std::array NEVER{None, Any, Meta, Melee, Knockback, Evolution, Curse, Chaos};
    std::vector<SkillType> asked;
    for (const auto& [name, tag] : Engine::enumMembers<SkillType>)
      if (std::ranges::find(NEVER, tag) == NEVER.end()) asked.push_back(tag);
    return asked;
  }();
  return tags;
}

const std::vector<RowId>& TagFilterCache::GetData(SkillType key) {
  if (key == SkillType::None) return _all;
  const auto known = _cache.find(key);
  if (known != _cache.end()) return known->second;

  const auto highest = static_cast<SkillType>(std::bit_floor(static_cast<uint32_t>(key)));
  std::vector<RowId> passing = GetData(key & ~highest);
  std::erase_if(passing, [&](const RowId& id) {
    const Database::Skill* skill = Database::Skill::GetEntity(id);
    return !skill || (skill->tags().Get() & highest) == SkillType::None;
  });
  return _cache.emplace(key, std::move(passing)).first->second;
}

// --- The choice

void TagFilterRouter::Awake() {
  AContextableComponent::Awake();
  _cards = std::make_unique<TagFilterCache>(Save::getProfile().allSkills);
}

void TagFilterRouter::Tell() {
  PublishDown(KeyUpdatedData{_currentKey});
  _onKeyUpdated();
}

// Also for whoever comes back, and may own more cards than the last time.
void TagFilterRouter::ClearFilterTags() {
  _cards->Forget();
  _currentKey = SkillType::None;
  Tell();
}

void TagFilterRouter::On(Handleable<TagRegisterData>& routed) {
  if (routed.handled || !_cards) return;
  routed.data.tagCache = _cards.get();
  routed.handled = true;
  const auto answer = [this, sender = routed.data.sender]() -> Engine::Routine {
    co_await Engine::Wait::frame();
    if (sender) sender->PublishDown(KeyUpdatedData{_currentKey});
    _onKeyUpdated();
  };
  Engine::Routine::Start(this, answer, Engine::Segment::RealTime);
}

void TagFilterRouter::On(Handleable<FilterChangeData>& routed) {
  if (routed.handled) return;
  if (routed.data.state == FilterChangeData::FilterAdded) AddFilterTag(routed.data.tag);
  if (routed.data.state == FilterChangeData::FilterRemoved) RemoveFilterTag(routed.data.tag);
  routed.handled = true;
  Tell();
}

}  // namespace Screens
