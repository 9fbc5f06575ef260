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
  virtual void Refresh();

  ShopManager* _shop = nullptr;  // none between runs
  Views _row, _stash;            // one a slot

 private:
  void WatchRun(Norvec::World* game);
  void ShowPart(Views& views, const Ref<SceneObject>& container, std::span<const Entity> cards, size_t slots);

  Ref<SceneObject> _template;          // of a slot, with its view
  Ref<SceneObject> _tSkills, _tStash;  // without a stash it isn't shown

  Norvec::Subscription _reordered;
  EDITOR(SkillsBase, Component, _template, _tSkills, _tStash)
};

// While the player fights: the shop has a bar of its own.
class SkillsHUD final : public SkillsBase {
 public:
  void Start() override;
  void Update() override;
  EDITOR(SkillsHUD, SkillsBase)
};

}  // namespace Hud
