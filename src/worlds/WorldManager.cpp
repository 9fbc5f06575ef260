#include "worlds/WorldManager.h"

#include "data/ModifierManager.h"
#include "data/SceneLinks.h"
#include "engine/Log.h"

namespace Managers {

using namespace Data;
using namespace Data::Components;

WorldManager::WorldManager(int slot) : _slot(slot) {
  _worldManagers[slot] = this;
  _created[slot](*this);
}

WorldManager::~WorldManager() {
  TellGone();
  _worldChanged.Clear();
  _created[_slot].Clear();
  WorldManager::DisposeInternals(false);
  _worldManagers[_slot] = nullptr;
}

Subscription WorldManager::SubscribeWorld(int slot, std::function<void(World*)> action) {
  if (WorldManager* manager = GetWorldManager(slot)) return manager->Subscribe(std::move(action));
  auto subscription = std::make_shared<Subscription>();
  return Engine::join(SubscribeCreated(slot, [subscription, action](
                                                 WorldManager& manager) { *subscription = manager.Subscribe(action); }),
                      Subscription([subscription] { subscription->Dispose(); }));
}

Subscription WorldManager::Subscribe(std::function<void(World*)> action) {
  if (_world && _isConstructed) action(_world.get());
  return _worldChanged.Subscribe(std::move(action));
}

void WorldManager::Create(std::shared_ptr<World> world) {
  _world = world ? std::move(world) : std::make_shared<World>();
  ModifierManager::Get().RegisterWorld(*_world);
}

void WorldManager::Restore(std::shared_ptr<World> world) {
  Create(std::move(world));
  RestoreInternal(*_world);
}

void WorldManager::Construct() {
  ConstructSingletons();
  ConstructServices();
  _nonUpdateSystems = std::make_unique<Norvec::SequentialSystem>(ConstructNonUpdateSystems());
  _updateSystems = std::make_unique<Norvec::SequentialSystem>(ConstructUpdateSystems());
  _fixedUpdateSystems = std::make_unique<Norvec::SequentialSystem>(ConstructFixedUpdateSystems());
  _isConstructed = true;
  _worldChanged(_world.get());
  _messageQueue.Publish(*_world);
  _world->Remove<Restoring>();
}

void WorldManager::SetEnabled(bool enabled) {
  for (const auto* group : {&_nonUpdateSystems, &_updateSystems, &_fixedUpdateSystems})
    if (*group) (*group)->SetEnabled(enabled);
}

void WorldManager::Update(float dt) {
  if (_updateSystems) _updateSystems->Run(dt);
}

void WorldManager::FixedUpdate(float dt) {
  if (_fixedUpdateSystems) _fixedUpdateSystems->Run(dt);
}

void WorldManager::DisposeInternals(bool includeScenoObjects) {
  if (!_world) return;
  ModifierManager::Get().UnregisterWorld(*_world);
  if (includeScenoObjects) {
    const auto shown = _world->GetEntities().With<ScenoComponent>().AsSet();
    const auto hidden = _world->GetDisabledEntities().With<ScenoComponent>().AsSet();
    for (const auto* set : {shown.get(), hidden.get()})
      for (const Entity entity : copyOf(set->GetEntities()))
        if (Engine::SceneObject* object = entity.Get<ScenoComponent>().object.Get()) Destroy(*object);
  }
  _services.clear();
  _nonUpdateSystems.reset();
  _updateSystems.reset();
  _fixedUpdateSystems.reset();
  _world->Dispose();
  _world.reset();
  _isConstructed = false;
  TellGone();
}

// A listener that fails must not keep the world here, nor end the program, as it would in a destructor.
void WorldManager::TellGone() {
  try {
    _worldChanged(nullptr);
  } catch (const std::exception& error) {
    Engine::Log::exception(error, "when a world went");
  }
}

}  // namespace Managers
