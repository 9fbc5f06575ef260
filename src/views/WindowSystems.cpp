/*
 * Tests on each run whether entities lie in a rectangle on the ground, and sets or removes a mark
 * when that has changed. The rectangle's size follows the resolution reported by the input world,
 * and its centre is renewed before each pass, from the camera or the player. Derived systems
 * choose the size and what a change brings about: hidden renderers, a tutorial mark, units freed
 * from crowd movement, or a new choice of spawn point. Those that clean up after entities leaving
 * their set do so through its removal event.
 */
#include "views/WindowSystems.h"

#include "data/Messages.h"
#include "engine/draw/Camera.h"
#include "movement/crowd/Simulator.h"
#include "worlds/WorldManager.h"

namespace Systems {

using Managers::WorldManager;

namespace {

constexpr float MARGIN = 120;                // ground units that the diagonal of the camera's window is longer
constexpr float RECHECK_SQR_DISTANCE = 400;  // the camera's way until another spawn point is chosen

}  // namespace

void AWindowSystem::Init() {
  _inputWorld = WorldManager::SubscribeWorld(Worlds::INPUT, [this](World* input) { Watch(input); });
  // A run goes on alike whether it was only saved or also restored: who is out of the window isn't saved.
  const auto look = [this](const auto&) { Run(0); };
  _saving = _world.Subscribe<Messages::BeforeSaveMessage>(look);
  _restored = _world.Subscribe<Messages::RestoredSessionMessage>(look);
}

void AWindowSystem::Watch(World* input) {
  // The old world's subscription goes first, also when there is no new world.
  _resolution.Dispose();
  if (!input) return;
  _resolution = input->Subscribe<Messages::ResolutionChangedMessage>(
      [this](const Messages::ResolutionChangedMessage& message) { Resize(message.window); });
  // The message only tells of changes, so a size that is already known is read here.
  if (const auto* screen = input->TryGet<Components::Input::Window>()) Resize(*screen);
}

void AWindowSystem::Resize(const Components::Input::Window& screen) {
  _extents = CalculateSize({screen.pixelWidth, screen.pixelHeight}) * 0.5f;
  _centre = {0, 0};
}

bool AWindowSystem::IsInside(glm::vec2 position) const {
  const glm::vec2 offset = glm::abs(position - _centre);
  // The edge counts as inside. Until a first size arrives the extents are zero and practically
  // everything is outside.
  return offset.x <= _extents.x && offset.y <= _extents.y;
}

void AWindowSystem::CentreOnCamera() {
  // Without a main camera the window stays where it was.
  if (const Engine::Camera* camera = Engine::Camera::GetMain())
    _centre = toGround(camera->ViewportToWorld({0.5f, 0.5f, 0}));
}

void ACameraWindowSystem::Init() {
  AWindowSystem::Init();
  _removed = Set->EntityRemoved.Subscribe([this](Entity entity) { OnRemoved(entity); });
}

glm::vec2 ACameraWindowSystem::CalculateSize(glm::vec2 screen) const {
  const float diagonal = glm::length(screen);
  // Both sides grow by the same factor. A screen of 400 by 300 has a diagonal of 500, which
  // becomes 620, so the window is 496 by 372. An empty screen would divide by zero.
  return diagonal > 1e-5f ? screen / diagonal * (diagonal + MARGIN) : glm::vec2(0);
}

void ACameraWindowSystem::Update(float, Entity entity) {
  const glm::vec2 feet = entity.Get<Position>().value;
  const auto* look = entity.TryGet<UnitAnimationInfo>();
  // A tall unit whose feet are below the window still counts as inside if its head is in it.
  const bool isInside = IsInside(feet) || (look && IsInside(feet + glm::vec2(0, look->height)));
  // The mark means outside, so when the two differ it is already right.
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
  // Whoever leaves the set alive is no longer checked, so the mark would stay for good. What is
  // being disposed of needs no such care.
  if (!entity.IsAlive() || !entity.Has<OutOfView>() || entity.Has<Disposing>()) return;
  entity.Remove<OutOfView>();
  OnEntered(entity);
}

void OutOfViewSystem::Init() {
  ACameraWindowSystem::Init();
  MarkMembers<OutOfView>();
}

void OutOfViewSystem::OnRemoved(Entity entity) {
  // OnEntered switches the renderers through IRenderable, so an entity that has lost it is left
  // alone.
  if (entity.IsAlive() && entity.IsEnabled<IRenderable>()) ACameraWindowSystem::OnRemoved(entity);
}

void FightingTutorialSystem::Init() {
  AWindowSystem::Init();
  _removed = Set->EntityRemoved.Subscribe([](Entity enemy) {
    if (enemy.IsAlive() && !enemy.Has<Disposing>()) enemy.Remove<Fighting>();
  });
  World& root = *WorldManager::GetWorld(Worlds::ROOT);
  _profile = root.SubscribeWorldComponentChanged<Profile>(
      [this](World&, const Profile&, const Profile& profile) { Follow(profile); });
  // The subscription reports later changes only; the present state has to be applied once by hand.
  Follow(root.Get<Profile>());
}

void FightingTutorialSystem::Follow(const Profile& profile) {
  SetEnabled(profile.lastClosedTutorial < static_cast<int32_t>(TutorialKind::Fighting));
  if (IsEnabled()) return;
  // Update no longer runs once the system is disabled, so the marks left over are removed here.
  for (const Entity enemy : copyOf(Set->GetEntities())) enemy.Remove<Fighting>();
}

void FightingTutorialSystem::Update(float, Entity enemy) {
  const bool isInside = IsInside(enemy.Get<Position>().value);
  if (isInside == enemy.Has<Fighting>()) return;
  isInside ? enemy.Set<Fighting>() : enemy.Remove<Fighting>();
}

NoRvoSystem::NoRvoSystem(World& world)
    : AWindowSystem(world),
      _playerSet(world.GetEntities().With<PlayerComponent, Position>().Without<Disposing>().SharedSet()) {}

void NoRvoSystem::Init() {
  AWindowSystem::Init();
  MarkMembers<RvoDisabled>();
}

void NoRvoSystem::PreUpdate(float) {
  // The window follows the player rather than the camera, and rests at the last place when there
  // is no player.
  if (_playerSet.Count() > 0) _centre = _playerSet.GetEntities()[0].Get<Position>().value;
}

void NoRvoSystem::Update(float, Entity unit) {
  const bool isInside = IsInside(unit.Get<Position>().value);
  if (isInside != unit.Has<RvoDisabled>()) return;
  if (!isInside) {
    unit.Set<RvoDisabled>();
    // Knockback goes on and off together with the crowd, so both have to change in the same
    // branch.
    unit.Disable<KnockbackReceiver>();
    return;
  }
  unit.Remove<RvoDisabled>();
  unit.Enable<KnockbackReceiver>();
  Unblock(unit);
}

void NoRvoSystem::Unblock(Entity unit) const {
  World* root = WorldManager::GetWorld(Worlds::ROOT);
  auto* obstacles = root ? root->TryGet<IObstacleManager>() : nullptr;
  const auto* type = unit.TryGet<TargetType>();
  // Without a root world, obstacles or a target type nothing can be checked, and the unit stays
  // where it is.
  if (!obstacles || !type) return;
  Position position = unit.Get<Position>();
  if (obstacles->CheckPosition(position.value, type->ObstacleValue())) return;
  position.value = obstacles->CorrectPosition({0, 0}, position.value, type->ObstacleValue(), false);
  unit.Set(position);
  // The simulator holds a position of its own for the agent, which has to match the corrected one.
  if (const auto* agent = unit.TryGet<SimID>())
    RVO::Simulator::Instance().getAgent(agent->value).position = position.value;
}

SpawnPointsVisibilitySystem::SpawnPointsVisibilitySystem(World& root)
    : ACameraWindowSystem(root),
      _outOfViewSet(root.GetEntities().With<SpawnPoint, Position, OutOfView>().Without<Disposing>().SharedSet()) {}

void SpawnPointsVisibilitySystem::PreUpdate(float dt) {
  // The base moves the centre to the camera first; the way below is measured from there.
  ACameraWindowSystem::PreUpdate(dt);
  const glm::vec2 way = _centre - _lastCheckPosition;
  // Both sides are squares, so the camera has to go 20 units: a way of 12 by 16 is just enough. A
  // point that left the view, or a chosen one that entered it, asks for a new choice regardless.
  if (!_recalculate && glm::dot(way, way) < RECHECK_SQR_DISTANCE) return;
  _lastCheckPosition = _centre;
  Choose();
}

void SpawnPointsVisibilitySystem::Choose() {
  // At most one point may be enabled, so the earlier choice is withdrawn before the new one is
  // made.
  for (const Entity point : Set->GetEntities())
    if (point.Has<bool>()) point.Disable<bool>();
  Entity nearest;
  float shortest = std::numeric_limits<float>::infinity();
  for (const Entity point : _outOfViewSet.GetEntities()) {
    const glm::vec2 way = point.Get<Position>().value - _lastCheckPosition;
    if (const float length = glm::dot(way, way); length < shortest) {
      nearest = point;
      shortest = length;
    }
  }
  // If every point is in view none is chosen, and the search is repeated on each run until one is
  // found.
  _recalculate = !nearest;
  if (nearest) nearest.Set<bool>(true);
}

}  // namespace Systems
