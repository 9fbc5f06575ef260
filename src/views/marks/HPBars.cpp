/*
 * Gives certain bosses a health bar, an entity of its own that is linked to the unit by Owner.
 * Bars are created when a unit spawns or a session is restored. From then on, refresh borrows a
 * scene object from the pool while the unit is in view, returns it otherwise, and marks the bar
 * for disposal once the unit dies.
 */
#include "views/marks/HPBars.h"

#include "assets/ContainerManager.h"
#include "data/EntityExtensions.h"
#include "data/Messages.h"
#include "engine/Log.h"
#include "engine/draw/Camera.h"
#include "worlds/SceneObjectPool.h"
#include "worlds/WorldManager.h"

namespace Systems {
namespace {

const Engine::SceneObject& original() { return DataAccess::AssetContainers::ContainerManager::UI().Get("HPBar"); }

void place(Entity bar) {
  Engine::SceneObject *object = TryGetSceneObject(bar), *unit = TryGetSceneObject(bar.Get<Owner>().value);
  const Engine::Camera* camera = Engine::Camera::GetMain();
  if (!object || !unit || !camera) return;
  // The offset is the unit's height, taken over once in createBar.
  const glm::vec3 head = unit->transform.GetPosition() + glm::vec3(0, bar.Get<HPBar>().yOffset * Const::ZStretch, 0);
  object->transform.SetPosition({glm::vec2(camera->WorldToScreen(head)), 0});
}

void show(Entity bar) {
  bar.Set(ScenoComponent::Of(Managers::takeOrMake(bar.Get<IScenoComponentPool>(), original())));
  place(bar);
}

void hide(Entity bar) {
  // The object must go back to the pool before the component that refers to it is removed.
  bar.Get<IScenoComponentPool>().Pool(bar.Get<ScenoComponent>().object);
  bar.Remove<ScenoComponent>();
}

void refresh(Entity bar) {
  const Entity unit = bar.Get<Owner>().value;
  if (!unit.IsAlive() || unit.Has<Dying>()) return bar.Set<Disposing>();
  // Both are read before anything changes, so at most one of hide and show runs.
  const bool isShown = bar.Has<ScenoComponent>(), isSeen = !unit.Has<OutOfView>();
  if (isShown && !isSeen) hide(bar);
  if (!isShown && isSeen) show(bar);
  const Health& health = unit.Get<Health>();
  // A hidden bar has no view and is skipped. Health of 30 out of 120 fills 0.25.
  if (auto* view = TryGetComponent<IHPBar>(bar)) view->GetHealthImage().fillAmount = health.current / health.max;
}

void createBar(Entity unit) {
  if (!unit.Has<Boss>() || unit.Has<WinCondition>()) return;
  const auto pool = Managers::WorldManager::Get<ISceneObjectPool>(Worlds::ROOT).TryGetPool(original());
  if (!pool) {
    Engine::Log::error("Can't create HPBar because its pool was not found. Add a pool to ISceneObjectPool first");
    return;
  }
  const Entity bar = unit.GetWorld()->CreateEntity();
  bar.Set<DontSerialize>();  // whoever restores the unit makes a new one
  bar.Set(HPBar{unit.Get<UnitAnimationInfo>().height});
  bar.Set(Owner{unit});
  bar.Set<IScenoComponentPool>(pool);
  refresh(bar);
}

}  // namespace

void HPBarSystem::Init() {
  _spawned = _world.Subscribe<Messages::UnitSpawnedMessage>([](const auto& message) { createBar(message.entity); });
  _restored = _world.Subscribe<Messages::RestoredSessionMessage>([this](auto&) {
    const auto bosses = _world.GetEntities().With<Boss, UnitClass>().Without<Disposing>().AsSet();
    for (const Entity unit : copyOf(bosses->GetEntities())) createBar(unit);
  });
}
void HPBarSystem::Update(float, Entity bar) { refresh(bar); }
// Only follows the unit on the screen; showing and filling are left to refresh.
void DrawHPBarSystem::Update(float, Entity bar) { place(bar); }

}  // namespace Systems
