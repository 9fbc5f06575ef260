#include "hud/skills/SkillsBase.h"

#include "worlds/Screens.h"
#include "worlds/WorldManager.h"

namespace Hud {

using Managers::WorldManager;

void SkillsBase::Start() {
  Keep(WorldManager::SubscribeWorld(Global::Worlds::GAME, [this](Norvec::World* game) { WatchRun(game); }));
}

void SkillsBase::WatchRun(Norvec::World* game) {
  _shop = game ? WorldManager::GetWorldManager(Global::Worlds::GAME)->GetService<ShopManager>() : nullptr;
  _reordered.Dispose();
  if (game) _reordered = game->Subscribe<Data::Messages::SkillsReorderMessage>([this](const auto&) { Refresh(); });
  OnNewRun(game);
  Refresh();
}

void SkillsBase::Refresh() {
  if (_shop) {
    const auto& inventory = _shop->GetInventory();
    const auto slots = static_cast<size_t>(_shop->GetShop(Data::ShopType::Shop).Slots());
    ShowPart(_row, *_tSkills, inventory.GetRow(), slots);
    const auto stash = inventory.GetStash();
    ShowPart(_stash, *_tStash, stash, GetStashPlaces(stash.size()));
  } else {
    ShowPart(_row, *_tSkills, {}, _row.size());
    ShowPart(_stash, *_tStash, {}, _stash.size());
  }
}

void SkillsBase::ShowPart(Views& views, SceneObject& container, std::span<const Entity> cards, size_t slots) {
  const SceneObject& slot = _stashTemplate && &views == &_stash ? *_stashTemplate : *_template;
  while (views.size() < slots)
    views.emplace_back(&Engine::Instantiate(slot, &container).Find("view").GetComponent<SkillViewBase>());
  container.SetActive(slots > 0);
  for (size_t i = 0; i < views.size(); ++i) {
    views[i]->GetObject().GetParent()->SetActive(i < slots);
    views[i]->Show(i < cards.size() ? cards[i] : Entity(), &views == &_stash);
  }
}

void SkillsHUD::Start() {
  SkillsBase::Start();
  Norvec::World& input = *WorldManager::GetWorld(Global::Worlds::INPUT);
  Keep(input.Subscribe<Data::Messages::ActiveScreenMessage>(
      [this](const auto& message) { GetObject().SetActive(message.screen != Global::UI::ScreenType::Shop); }));
}

void SkillsHUD::Update() {
  for (const Ref<SkillViewBase>& view : _row) view->ShowCooldown();
}

}  // namespace Hud
