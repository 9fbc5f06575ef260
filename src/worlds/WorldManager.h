#pragma once
// Builds one world and keeps it: its singletons, services and systems, in a fixed order. Three builders exist, one a
// slot (Global::Worlds): the game world of a run, the input world, and the root world that outlives runs. Whoever needs
// a world or what it holds asks for it by its slot:
//
//   WorldManager::GetWorld(Worlds::GAME);                  // null between runs
//   WorldManager::Get<TimeManager>(Worlds::ROOT).Pause();  // a component of the world

#include <map>
#include <typeindex>

#include "data/CoreComponents.h"
#include "ecs/MessageQueue.h"
#include "ecs/System.h"
#include "engine/Log.h"

namespace Managers {

using Engine::Subscription;
using Norvec::World;

class WorldManager {
 public:
  explicit WorldManager(int slot);  // runs the slot's creation callbacks
  virtual ~WorldManager();
  WorldManager(const WorldManager&) = delete;
  WorldManager& operator=(const WorldManager&) = delete;

  static WorldManager* GetWorldManager(int slot) { return _worldManagers[slot]; }
  static World* GetWorld(int slot) { return _worldManagers[slot] ? _worldManagers[slot]->_world.get() : nullptr; }
  template <class T>
  static T& Get(int slot) {
    World* world = GetWorld(slot);
    if (!world) throw Engine::InvalidOperationError(fmt::format("There is no world in slot {}", slot));
    return world->Get<T>();
  }
  // Called when a builder for the slot is constructed; it has no world then. If there may be one already, ask
  // GetWorldManager first.
  [[nodiscard]] static Subscription SubscribeCreated(int slot, std::function<void(WorldManager&)> callback) {
    return _created[slot].Subscribe(std::move(callback));
  }
  // Calls `action` with the slot's world whenever it changes, and at once if there is one. The slot need not have a
  // builder yet.
  [[nodiscard]] static Subscription SubscribeWorld(int slot, std::function<void(World*)> action);

  World* GetWorld() const { return _world.get(); }
  template <class T>
  T& Get() const {
    return _world->Get<T>();
  }
  // Null, with a logged error, when there is none.
  template <class T>
  T* GetService() const {
    const auto found = _services.find(typeid(T));
    if (found != _services.end()) return static_cast<T*>(found->second.get());
    Engine::Log::error("Could not find a service of type {} on {}", Engine::typeName<T>, NAMES[_slot]);
    return nullptr;
  }
  // Calls `action` with the world once it is constructed, with null when it has gone; at once when it stands.
  [[nodiscard]] Subscription Subscribe(std::function<void(World*)> action);

  // A new world, or one that was read from a save.
  virtual void Create(std::shared_ptr<World> world = nullptr);
  void Restore(std::shared_ptr<World> world);
  virtual void Construct();

  void Stop() { SetEnabled(false); }
  void Resume() { SetEnabled(true); }
  void Update(float dt);
  void FixedUpdate(float dt);
  // For measurements; only while the world stands.
  Norvec::SequentialSystem& GetFixedUpdateSystems() { return *_fixedUpdateSystems; }

  virtual void DisposeInternals(bool includeScenoObjects);

 protected:
  virtual void ConstructSingletons() = 0;
  virtual void ConstructServices() {}
  virtual std::vector<std::unique_ptr<Norvec::ISystem>> ConstructNonUpdateSystems() { return {}; }
  virtual std::vector<std::unique_ptr<Norvec::ISystem>> ConstructUpdateSystems() { return {}; }
  virtual std::vector<std::unique_ptr<Norvec::ISystem>> ConstructFixedUpdateSystems() { return {}; }
  // Rebuilds the scene objects of a world that was read from a save.
  virtual void RestoreInternal(World&) {}

  template <class T>
  void AddService(std::shared_ptr<T> service) {
    _services.insert_or_assign(typeid(T), std::move(service));
  }
  // Sets a component that the world holds one of, unless a restored world brought it along.
  template <class T>
  void SetMissing(Norvec::Held<T> value) {
    _world->SetMaxCapacity<T>(1);
    if (!_world->Has<T>()) _world->Set<T>(std::move(value));
  }

  Norvec::MessageQueue _messageQueue;  // what is posted during construction is published at its end

 private:
  void SetEnabled(bool enabled);
  void TellGone();

  static constexpr std::string_view NAMES[] = {"GameWorld", "InputWorld", "RootWorld"};  // by slot
  static inline WorldManager* _worldManagers[Global::Worlds::NUMBER_OF_WORLDS] = {};
  static inline Engine::Event<WorldManager&> _created[Global::Worlds::NUMBER_OF_WORLDS];

  const int _slot;
  std::shared_ptr<World> _world;
  std::unique_ptr<Norvec::SequentialSystem> _nonUpdateSystems, _updateSystems, _fixedUpdateSystems;
  std::map<std::type_index, std::shared_ptr<void>> _services;
  Engine::Event<World*> _worldChanged;
  bool _isConstructed = false;
};

}  // namespace Managers
