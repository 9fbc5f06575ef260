#pragma once
// Shows the player's skill cards in the order that the run's inventory keeps: the row that works, then the stash.

#include "hud/skills/SkillViewBase.h"
#include "session/shop/ShopManager.h"

namespace Hud {

using Systems::ShopManager;

class SkillsBase : public Engine::Component {
 public:
  void Start() override;

 protected:
  using Views = std::vector<Ref<SkillViewBase>>;

  virtual void OnNewRun(Norvec::World*) {}  // none: it has ended
  // Older runs may come with more cards than there is room for.
  virtual size_t GetStashPlaces(size_t cards) const { return std::max<size_t>(cards, ShopManager::STASH_SIZE); }
  virtual void Refresh();

  ShopManager* _shop = nullptr;  // none between runs
  Views _row, _stash;            // one a slot

 private:
  void WatchRun(Norvec::World* game);
  void ShowPart(Views& views, SceneObject& container, std::span<const Entity> cards, size_t slots);

  Ref<SceneObject> _template;               // of a slot, with its view
  OptionalRef<SceneObject> _stashTemplate;  // of one in the stash; none: the same
  Ref<SceneObject> _tSkills, _tStash;

  Norvec::Subscription _reordered;
  EDITOR(SkillsBase, Component, _template, _stashTemplate, _tSkills, _tStash)
};

// While the player fights, when only cards take room in the stash: the shop has a bar of its own.
class SkillsHUD final : public SkillsBase {
 public:
  void Start() override;
  void Update() override;

 protected:
  size_t GetStashPlaces(size_t cards) const override { return cards; }
  EDITOR(SkillsHUD, SkillsBase)
};

}  // namespace Hud
