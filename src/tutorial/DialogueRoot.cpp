#include "tutorial/DialogueRoot.h"

#include "combat/damage/VakarDeathSystem.h"
#include "database/Levels.h"
#include "worlds/Screens.h"
#include "worlds/TimeManager.h"

namespace Data::Components {

// A component of the game world: the last scene that was played, or skipped.
struct LastScene {
  ECS(1)
  Global::FinalScenesKind kind{};
};

}  // namespace Data::Components

namespace Tutorials {

using namespace Data::Components;
using Engine::CameraBrain;
using Systems::VakarDeathSystem;

namespace {

// What is told of a boss in that state.
FinalScenesKind sceneOf(Data::Entity boss) {
  using enum FinalScenesKind;
  constexpr FinalScenesKind SCENES[] = {Intro, None, ThirdPhase, FourthPhase, FifthPhase};
  const int phase = VakarDeathSystem::GetPhase(boss);
  return phase <= std::ssize(SCENES) ? SCENES[phase - 1] : Outro;
}

}  // namespace

void DialogueRoot::OnGameWorld(Norvec::World* game) {
  _bosses.reset();
  if (game && Database::IsLast(game->Get<LevelInfo>().levelName))
    _bosses = game->GetEntities().With<WinCondition, UnitClass, AnimationReady>().Without<Disposing>().AsSet();
  ATutorialRootOf::OnGameWorld(game);
}

void DialogueRoot::Update() {
  if (_virtualCamera->GetObject().IsActive())  // the window may have changed
    _virtualCamera->orthographicSize = _playersCamera->orthographicSize / _zoom;
  if (!_bosses || _bosses->Count() == 0 || GetCurrent()) return;
  const Norvec::World& game = *GetGameWorld();
  const Data::Entity boss = _bosses->GetEntities()[0];
  const FinalScenesKind next = sceneOf(boss);
  const bool isSeen = next != FinalScenesKind::Intro || !boss.IsEnabled<OutOfView>();  // he walks in first
  if (isSeen && next > (game.Has<LastScene>() ? game.Get<LastScene>().kind : FinalScenesKind::None))
    StartTutorial(next);
  if (GetCurrent()) Managers::TimeManager().Pause();
}

// Whoever dies together with the boss has won.
bool DialogueRoot::CouldStartTutorial(FinalScenesKind kind) {
  const bool isPlayerDying = GetGameWorld()->GetEntities().With<PlayerComponent, Dying>().Any();
  return GetScreens().GetCurrentScreen() == ScreenType::None && (!isPlayerDying || kind == FinalScenesKind::Outro);
}

void DialogueRoot::OnTutorialDeactivated(bool) {
  Managers::TimeManager().Unpause();
  BlendBack();
  if (Norvec::World* game = GetGameWorld()) game->Set(LastScene{GetCurrentKind()});
}

// --- The camera

void DialogueRoot::BlendTo(glm::vec3 place) {
  _playersCamera = CameraBrain::GetActive()->GetLive();
  Engine::Transform& camera = _virtualCamera->GetTransform();
  const glm::vec3 middle(-_offset / _zoom, -_virtualCamera->distance);
  camera.SetPosition(place + camera.GetRotation() * middle);
  _virtualCamera->GetObject().SetActive(true);
}

float DialogueRoot::GetZoom() const {
  return _playersCamera->orthographicSize / Engine::Camera::GetMain()->orthographicSize;
}

float DialogueRoot::GetBlendInTime() const {
  return CameraBrain::GetActive()->GetBlendTime(_playersCamera->GetObject().name, _virtualCamera->GetObject().name);
}
float DialogueRoot::GetBlendOutTime() const {
  return CameraBrain::GetActive()->GetBlendTime(_virtualCamera->GetObject().name, _playersCamera->GetObject().name);
}

}  // namespace Tutorials
