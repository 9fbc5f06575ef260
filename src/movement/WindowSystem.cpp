#include "movement/WindowSystem.h"

#include "data/Messages.h"
#include "engine/draw/FollowCamera.h"
#include "worlds/WorldManager.h"

namespace Systems {

using Managers::WorldManager;

static constexpr float MARGIN = 120;  // ground units that the diagonal of the camera's window is longer

void AWindowSystem::Init() {
  _inputWorld = WorldManager::SubscribeWorld(Worlds::INPUT, [this](World* input) { Watch(input); });
  // Saves don't hold who is out of the window. So it is found out anew both when a run is saved and when it is
  // restored, and both go on alike.
  const auto look = [this](const auto&) { Run(0); };
  _saving = _world.Subscribe<Messages::BeforeSaveMessage>(look);
  _restored = _world.Subscribe<Messages::RestoredSessionMessage>(look);
}

void AWindowSystem::Watch(World* input) {
  _resolution.Dispose();
  if (!input) return;
  _resolution = input->Subscribe<Messages::ResolutionChangedMessage>(
      [this](const Messages::ResolutionChangedMessage& message) { Resize(message.window); });
  if (const auto* screen = input->TryGet<Components::Input::Window>()) Resize(*screen);
}

void AWindowSystem::Resize(const Components::Input::Window& screen) {
  _extents = CalculateSize({screen.pixelWidth, screen.pixelHeight}) * 0.5f;
  _centre = {0, 0};
}

bool AWindowSystem::IsInside(glm::vec2 position, float part) const {
  const glm::vec2 offset = glm::abs(position - _centre);
  return glm::all(glm::lessThanEqual(offset, _extents * part));
}

void AWindowSystem::CentreOnCamera() {
  const Engine::Camera* camera = Engine::Camera::GetMain();
  if (!camera) return;
  const auto* brain = Engine::CameraBrain::GetActive();
  const glm::vec3 shake = brain ? brain->GetShake() : glm::vec3(0);  // isn't saved, and shows nothing new
  _centre = toGround(camera->ViewportToWorld({0.5f, 0.5f, 0}) - shake);
}

void ACameraWindowSystem::Init() {
  AWindowSystem::Init();
  _removed = Set->EntityRemoved.Subscribe([this](Entity entity) { OnRemoved(entity); });
}

glm::vec2 ACameraWindowSystem::CalculateSize(glm::vec2 screen) const {
  const float diagonal = glm::length(screen);
  return diagonal > 1e-5f ? screen / diagonal * (diagonal + MARGIN) : glm::vec2(0);
}

void ACameraWindowSystem::Update(float, Entity entity) {
  const glm::vec2 feet = entity.Get<Position>().value;
  const auto* look = entity.TryGet<UnitAnimationInfo>();
  const bool isInside = IsInside(feet) || (look && IsInside(feet + glm::vec2(0, look->height)));
  if (isInside != entity.Has<OutOfView>()) return;
  if (isInside) {
    entity.Remove<OutOfView>();
    OnEntered(entity);
  } else {
    entity.Set<OutOfView>();
    OnLeft(entity);
  }
}

void ACameraWindowSystem::OnRemoved(Entity entity) {
  if (!entity.IsAlive() || !entity.Has<OutOfView>() || entity.Has<Disposing>()) return;
  entity.Remove<OutOfView>();
  OnEntered(entity);
}

}  // namespace Systems
