#include "app/Loader.h"

#include "assets/ContainerManager.h"
#include "core/TextUtils.h"
#include "database/Database.h"
#include "engine/Log.h"
#include "engine/loop/Clock.h"
#include "engine/scene/Content.h"
#include "worlds/TimeManager.h"

namespace App {

using namespace Data::Messages;
using DataAccess::AssetContainers::ContainerManager;
namespace Clock = Engine::Clock;

namespace {

constexpr std::string_view GAME_SCENE = "Game";

}  // namespace

// The root world reads the settings and the profile, which lean on the tables; the input world needs both.
void Loader::Awake() {
  for (const Engine::TableMistake& mistake : Database::Load(Engine::Content::root() / "Database"))
    Engine::Log::error("{}", mistake.ToText());
  Database::InitUnmanagedParameters();
  _rootWorld = std::make_unique<RootWorld>();
  _inputWorld = std::make_unique<InputWorld>();
  _rootWorld->Construct();
  _inputWorld->Construct();
  _run = std::make_unique<RunControl>(*_inputWorld);
}

void Loader::Start() {
  if (_failure) _retried = _failure->Retried.Subscribe([this] { LoadGame(); });
  LoadGame();
}

Engine::Task<void> Loader::LoadGame() {
  std::string mistake;
  try {
    co_await ContainerManager::Instance().Load();
    const auto loading = Engine::Scenes::loadAsync(std::string(GAME_SCENE));
    Engine::Scenes::setActive(*co_await loading->finished);
  } catch (const std::exception& error) {
    Engine::Log::exception(error);
    mistake = error.what();
  }
  if (!mistake.empty()) {
    if (_failure) _failure->Show(mistake);
    co_return;
  }
  if (_loadScreen) _loadScreen->SetActive(false);
  _run->SetReady(true);
  _inputWorld->GetWorld()->Publish(RestartRecentMessage{});
}

void Loader::Update() {
  _rootWorld->Update(Clock::unscaledDeltaTime());
  _inputWorld->Update(Clock::unscaledDeltaTime());
  _run->Update(Clock::deltaTime());
}

void Loader::FixedUpdate() { _run->FixedUpdate(Clock::fixedStep); }

void Loader::OnApplicationFocus(bool hasFocus) {
  if (!_inputWorld) return;
  _inputWorld->GetWorld()->Publish(FocusMessage{hasFocus});
  if (!hasFocus) _run->Pause();
}

void Loader::OnApplicationQuit() {
  World* root = _rootWorld ? _rootWorld->GetWorld() : nullptr;
  const auto* profile = root ? root->TryGet<Profile>() : nullptr;
  if (profile && profile->Manager) profile->Manager->Save(true);
}

void Loader::OnDestroy() {
  _run.reset();
  _inputWorld.reset();
  _rootWorld.reset();
}

}  // namespace App
