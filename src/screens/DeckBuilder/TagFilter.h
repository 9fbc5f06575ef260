#pragma once
// Narrows the cards of the deck builder down to those that have all of the chosen tags. One router above its panels
// keeps the choice; the panels and controls below it speak to it, and hear from it, through their tree of contexts.

#include "database/Tables.h"
#include "engine/scene/BoundEvent.h"
#include "input/routing/AContextableComponent.h"

namespace Screens {

using Engine::RowId;
using Global::Skills::SkillType;

// The cards that pass, by the tags that are asked for. Each list comes from that of one tag less, and is kept.
class TagFilterCache {
 public:
  // The list stays with its owner. Whoever knows that it has grown calls `Forget`.
  explicit TagFilterCache(const std::vector<RowId>& all) : _all(all) {}

  // In the order of all cards.
  const std::vector<RowId>& GetData(SkillType key);
  void Forget() { _cache.clear(); }

  // The tags that one can ask for, lowest first.
  static const std::vector<SkillType>& GetTags();

 private:
  const std::vector<RowId>& _all;
  std::map<SkillType, std::vector<RowId>> _cache;
};

// --- What the parts of the deck builder say to each other

// Up, to ask for the cards. The sender then hears of the choice in the next frame.
struct TagRegisterData {
  Engine::Ref<InputRouting::IContextable> sender;
  TagFilterCache* tagCache = nullptr;  // the answer
};
// Up, to change the choice, or only to hear of it.
struct FilterChangeData {
  enum State { FilterAdded, FilterRemoved, KeyRequest };
  State state;
  SkillType tag = SkillType::None;  // Any, removed, empties it
};
// Down, to everybody.
struct KeyUpdatedData {
  SkillType currentKey;
};
// To everybody, from the control that hides locked cards.
struct OptionsUpdatedData {
  bool hideLocked;
};

class TagFilterRouter final : public InputRouting::AContextableComponent,
                              public InputRouting::IDataRouter<TagRegisterData>,
                              public InputRouting::IDataRouter<FilterChangeData> {
 public:
  void AddFilterTag(SkillType tag) { _currentKey |= tag; }
  void RemoveFilterTag(SkillType tag) { _currentKey &= ~tag; }
  void ClearFilterTags();

  void Awake() override;
  void On(InputRouting::Handleable<TagRegisterData>& routed) override;
  void On(InputRouting::Handleable<FilterChangeData>& routed) override;

 private:
  void Tell();

  Engine::BoundEvent<> _onKeyUpdated;

  std::unique_ptr<TagFilterCache> _cards;
  SkillType _currentKey = SkillType::None;
  EDITOR(TagFilterRouter, AContextableComponent, _onKeyUpdated)
  BINDABLE(TagFilterRouter, AContextableComponent, ClearFilterTags)
};

}  // namespace Screens
