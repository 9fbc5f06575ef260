#pragma once
// A small game of bodies on a map: the worlds, the systems that move things in their order, a player and enemies.

#include "../LoggedErrors.h"
#include "core/RND.h"
#include "data/Input.h"
#include "data/Persistence.h"
#include "ecs/RecordManager.h"
#include "engine/loop/Clock.h"
#include "engine/loop/Loop.h"
#include "engine/scene/Assets.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/scene/TileMap.h"
#include "movement/CrowdSystems.h"
#include "movement/InputSystems.h"
#include "movement/MotionSystems.h"
#include "movement/ObstacleManager.h"
#include "movement/PositionService.h"
#include "movement/PositionSystems.h"
#include "movement/crowd/Simulator.h"
#include "worlds/WorldManager.h"

namespace Systems {

using Managers::WorldManager;

struct RootBuilder final : WorldManager {
  RootBuilder() : WorldManager(Worlds::ROOT) {
    Create();
    Construct();
  }
  void ConstructSingletons() override {
    SetMissing<FlowField>(std::make_shared<FlowField>());
    SetMissing<IPositionService>(std::make_shared<PositionService>());
    SetMissing<IObstacleManager>(std::make_shared<ObstacleManager>(*GetWorld()));
  }
};

struct InputBuilder final : WorldManager {
  InputBuilder() : WorldManager(Worlds::INPUT) {
    Create();
    Construct();
  }
  void ConstructSingletons() override {
    SetMissing<InputComponent>({});
    SetMissing<InputSourceComponent>({Global::Input::Device::GenericGamepad});
  }
};

class Field {
 public:
  explicit Field(const char* mapAddress = nullptr) {
    world.Set<RecordManager>(std::make_shared<RecordManager>());
    world.Set(AutoAim{});
    const auto add = [&]<class... S>(std::type_identity<S>...) { (systems.push_back(Make<S>(world)), ...); };
    add(std::type_identity<SavePositionSystem>(), std::type_identity<NpcLineOfSightInputSystem>(),
        std::type_identity<PlayerVelocityInputSystem>(), std::type_identity<RvoOpenSystem>(),
        std::type_identity<DisabledRvoSystem>(), std::type_identity<RVOSystem>(),
        std::type_identity<FollowTargetSystem>(), std::type_identity<ApplyAccelerationSystem>(),
        std::type_identity<VerticalAccelerationSystem>(), std::type_identity<BounceSystem>(),
        std::type_identity<ApplyTrajectorySystem>(), std::type_identity<ApplyVelocitySystem>(),
        std::type_identity<ApplyUncontrolledCollisionalAgentVelocitySystem>(),
        std::type_identity<ApplyControlledCollisionalAgentVelocitySystem>(),
        std::type_identity<ApplyCollisionalAgentPositionSystem>(), std::type_identity<FollowSightSystem>(),
        std::type_identity<FlowFieldSystem>(), std::type_identity<PlayerLineOfSightInputSystem>(),
        std::type_identity<RvoCloseSystem>());
    if (mapAddress) {
      LoadMap(Engine::Assets::load<Engine::Template>(mapAddress)->GetOriginal());
    } else {
      allowError("Maybe there are simply no obstacles");  // the player's body asks for some
    }
  }

  // As a run does: the map's middle is the ground's origin.
  void LoadMap(const Engine::SceneObject& original) {
    map = &Engine::Instantiate(original);
    const auto& tiles = map->GetComponent<Engine::TileMap>();
    const glm::vec2 half = glm::vec2(tiles.size * tiles.tileSize) / 2.f;
    map->transform.SetPosition(toWorld({-half.x, half.y}));
    map->transform.SetLocalEulerAngles({90, 0, 0});
    map->transform.SetLocalScale({1, Const::ZStretch, 1});
    Tell(Messages::LoadedMessage{"map", map});
  }
  template <class M>
  void Tell(const M& message) {
    root.GetWorld()->Publish(message);
    world.Publish(message);
  }

  Entity AddUnit(glm::vec2 place, uint32_t type, float radius = 8, float speed = 60, float range = 4) {
    const Entity unit = world.CreateEntity();
    unit.Set(TargetType{type});
    unit.Set(Velocity{});
    unit.Set(ScenoComponent{});
    unit.SetDisabled<OutOfRange>();
    unit.Set(RVOAgent{speed, radius, range});
    unit.Set(Position::Of(place));
    return unit;
  }
  Entity AddPlayer(glm::vec2 place) {
    const Entity player = AddUnit(place, TargetType::PLAYER | TargetType::GROUND, 9, 0);
    player.Set(LineOfSight{glm::vec2(1, 0)});
    player.Set(PlayerComponent{.speed = 80});
    return player;
  }
  Entity AddEnemy(glm::vec2 place, uint32_t moves = TargetType::GROUND) {
    return AddUnit(place, TargetType::ENEMY | moves);
  }

  void Live(float seconds) {
    for (int i = 0; i < std::lround(seconds / Engine::Clock::fixedStep); ++i)
      for (const auto& system : systems) system->Run(Engine::Clock::fixedStep);
  }

  Engine::Loop loop{Engine::Loop::Pace::Driven};
  RootBuilder root;
  InputBuilder input;
  World world;
  Engine::Ref<Engine::SceneObject> map;
  std::vector<std::unique_ptr<ISystem>> systems;
};

}  // namespace Systems
