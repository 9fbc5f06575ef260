#include "app/Loader.h"

#include "assets/ContainerManager.h"
#include "assets/LocalizationProvider.h"
#include "core/TextUtils.h"
#include "database/Database.h"
#include "engine/Log.h"
#include "engine/device/Application.h"
#include "engine/loop/Clock.h"
#include "engine/scene/Content.h"
#include "save/FileManager.h"
#include "save/SaveGameManager.h"
#include "ui/screens/UIScreenController.h"
#include "worlds/Screens.h"

namespace App {

using namespace Data::Messages;
using DataAccess::AssetContainers::ContainerManager;
namespace Application = Engine::Application;
namespace Clock = Engine::Clock;
namespace Log = Engine::Log;

namespace {

constexpr std::string_view GAME_SCENE = "Game";
constexpr size_t SHOWN_MISTAKES = 3;

// Why files can't be written there; nothing when they can.
std::string findObstacleIn(const std::filesystem::path& folder) try {
  std::error_code error;
  create_directories(folder, error);
  if (error) return fmt::format("{}: {}", folder.string(), error.message());
  Platforms::Files::PCFileManager files(folder);
  const std::filesystem::path trial = folder / "trial";
  files.Write(trial, Platforms::Files::FileForm::Bytes, std::vector<uint8_t>(16'384));  // a full disk takes empty files
  files.Delete(trial);
  return {};
} catch (const std::exception& error) {
  return error.what();
}

std::string findObstacle() {
  const std::string obstacle = findObstacleIn(Application::dataFolder());
  return obstacle.empty() ? findObstacleIn(Application::dataFolder() / Save::SaveGameManager::FOLDER) : obstacle;
}

// The player's language before his settings are read: what fails until then is told in it, too.
void speakEarly() {
  const auto texts = std::make_shared<DataAccess::LocalizationProvider>();
  Core::TextUtils::Initialize(texts);
  std::string language = Application::language().value_or("");
  const std::filesystem::path file = Application::dataFolder() / "settings.json";
  try {
    if (exists(file))
      language =
          Save::unpack<Settings>(
              Platforms::Files::PCFileManager(Application::dataFolder()).Read(file, Platforms::Files::FileForm::Text))
              .Language;
  } catch (const std::exception&) {  // which the settings will tell
  }
  try {
    texts->SetLanguage(language);
  } catch (const std::exception& error) {
    Log::exception(error);
  }
}

void install(const Platforms::Services& services, World& root) {
  root.Set<IPlatform>(services.platform);
  root.Set<Platforms::IUserManager>(services.user);
  root.Set<Platforms::Files::IFileManager>(
      std::make_shared<Platforms::Files::PCFileManager>(Application::dataFolder()));
  root.Set<Platforms::INetworkManager>(services.network);
  root.Set<Platforms::Leaderboard>(services.leaderboard);
}

// For worlds whose building has failed half way: empty ones to try again with. The second leans on the first.
void startAnew(Managers::WorldManager& first, Managers::WorldManager& second) {
  second.DisposeInternals(false);
  first.DisposeInternals(false);
  first.Create();
  second.Create();
}

}  // namespace

bool Loader::BeginsWithMenu() { return beginsWithMenu.value_or(!Engine::Loop::Get().IsDriven()); }

void Loader::Awake() {
  _rootWorld = std::make_unique<RootWorld>();
  _inputWorld = std::make_unique<InputWorld>();
}

void Loader::Start() {
  speakEarly();
  Begin();
}

Engine::Task<> Loader::Begin() {
  auto& containers = ContainerManager::Instance();
  _subscriptions.push_back(containers.Finished.Subscribe([this, &containers](bool) {
    _progress->SetText(containers.IsLoading() ? Core::TextUtils::HandleKey("Loading.Slow") : "");
  }));
  _content = containers.Load();  // beside the steps before its own
  co_await Succeed(&Loader::ReadTables);
  co_await ConnectPlatform();
  co_await WarnIfNothingIsKept();
  co_await Succeed(&Loader::BuildWorlds);
  co_await Succeed(&Loader::LoadContent);
  co_await WarnIfSignedOut();
  co_await Succeed(&Loader::OpenGame);
  co_await Succeed(&Loader::MakeScreens, false);  // their files have been read, and stay as they are
  co_await Welcome();
}

Engine::Task<> Loader::Succeed(Step step, bool canTryAgain) {
  while (true) {
    std::string mistake;
    try {
      co_await (this->*step)();
      co_return;
    } catch (const std::exception& error) {
      Log::exception(error);
      mistake = error.what();
    }
    const FailureScreen::Failure failure{
        .what = "Failure.Start", .why = mistake, .advice = "Failure.Start.Advice", .canTryAgain = canTryAgain};
    co_await _failure->Ask(failure);
  }
}

Engine::Task<> Loader::ReadTables() {
  const auto mistakes = Database::Load(Engine::Content::root() / "Database");
  std::string text;
  for (size_t i = 0; i < mistakes.size(); ++i) {
    Log::error("{}", mistakes[i].ToText());
    if (i < SHOWN_MISTAKES) text += (i ? "\n" : "") + mistakes[i].ToText();
  }
  if (mistakes.size() > SHOWN_MISTAKES) text += fmt::format("\nand {} more", mistakes.size() - SHOWN_MISTAKES);
  if (!text.empty()) throw Engine::ContentError(text);
  Database::InitUnmanagedParameters();
  co_return;
}

// The game can be played without the platform, so nothing of it stops the start.
Engine::Task<> Loader::ConnectPlatform() {
  _services = co_await Platforms::connect();
  _subscriptions.push_back(_services.lifecycle->StateChanged.Subscribe([this](Global::LifecycleState state) {
    const bool hasFocus = state == Global::LifecycleState::Focused;
    _inputWorld->GetWorld()->Publish(FocusMessage{hasFocus});
    if (_run) _run->SetAway(!hasFocus);
  }));
}

Engine::Task<> Loader::WarnIfNothingIsKept() {
  for (std::string obstacle; !(obstacle = findObstacle()).empty();) {
    Log::error("{}", obstacle);
    const FailureScreen::Failure failure{.what = "Failure.NothingKept",
                                         .why = obstacle,
                                         .advice = "Failure.NothingKept.Advice",
                                         .canTryAgain = true,
                                         .canGoOn = true};
    if (co_await _failure->Ask(failure) == WayOn::GoOn) co_return;
  }
}

// The root world reads the settings and the profile, which lean on the tables; the input world needs both.
Engine::Task<> Loader::BuildWorlds() {
  std::vector<FailureMessage> damages;
  const auto told = _rootWorld->GetWorld()->Subscribe<FailureMessage>([&](auto& damage) { damages.push_back(damage); });
  try {
    install(_services, *_rootWorld->GetWorld());
    _rootWorld->Construct();
    _inputWorld->Construct();
  } catch (const std::exception&) {
    startAnew(*_rootWorld, *_inputWorld);
    throw;
  }
  _achievements = std::make_unique<Platforms::AchievementsManager>(*_services.achievements);
  _run = std::make_unique<RunControl>(*_inputWorld);
  World& input = *_inputWorld->GetWorld();
  _subscriptions.push_back(input.Subscribe<FailureMessage>([this](const auto& failure) { Explain(failure); }));
  _subscriptions.push_back(input.Subscribe<InputSourceDisconnectedMessage>(
      [this](const auto&) { _services.user->OnControllerDisconnect(); }));
  _standing = std::make_unique<Platforms::Standing>(_services);
  for (const FailureMessage& damage : damages) {
    const FailureScreen::Failure failure{.what = damage.what, .why = damage.mistake, .canGoOn = true};
    co_await _failure->Ask(failure);
  }
}

Engine::Task<> Loader::LoadContent() {
  if (!_content) _content = ContainerManager::Instance().Load();
  const Engine::Task<> loading = std::exchange(_content, {});
  co_await loading;
}

// The scene is read while the logos are shown, but only wakes after them, as it would open screens over them. A load
// that has failed is told at once.
Engine::Task<> Loader::OpenGame() {
  if (!BeginsWithMenu()) _loadScreen->Skip();
  const auto loading = Engine::Scenes::loadAsync(std::string(GAME_SCENE));
  loading->allowActivation = _loadScreen->HasFinishedShow();
  while (!loading->allowActivation && !loading->finished.IsDone()) {
    co_await Engine::nextFrame();
    loading->allowActivation = _loadScreen->HasFinishedShow();
  }
  Engine::Scenes::setActive(*co_await loading->finished);
}

Engine::Task<> Loader::MakeScreens() {
  try {
    auto* screens = Engine::Scenes::findComponent<::UI::UIScreenController>();
    if (!screens) throw Engine::ContentError(fmt::format("Scenes/{}.json: UIScreenController is missing", GAME_SCENE));
    screens->Begin();
  } catch (const std::exception&) {
    Engine::Scenes::unload(Engine::Scenes::active());  // what is in it would go on without them
    throw;
  }
  co_return;
}

// The load screen lies below the main menu until that has faded in.
Engine::Task<> Loader::Welcome() {
  co_await Engine::nextFrame();  // the screens listen from now on
  _run->SetReady(true);
  World& input = *_inputWorld->GetWorld();
  if (BeginsWithMenu()) {
    for (int i = 0; i < 2; ++i) co_await Engine::nextFrame();  // until its buttons can be marked
    input.Publish(CommandMessage{Global::UI::Command::MainMenu});
    co_await Engine::delay(::UI::UIScreen::FADE_SECONDS);
  } else {
    input.Publish(RestartRecentMessage{});
  }
  co_await _loadScreen->Finish();
}

// Whoever has agreed once is not asked again.
Engine::Task<> Loader::WarnIfSignedOut() {
  if (_services.AreInitialized() || _rootWorld->Get<Profile>().agreedToPlayWithoutUserAuth) co_return;
  const FailureScreen::Failure failure{.what = "Messages.Platform.Auth.Warning",
                                       .advice = "Messages.Platform.Auth.Advice",
                                       .variables = {{"platform", _services.platform->Name()}},
                                       .canGoOn = true};
  co_await _failure->Ask(failure);
  auto& profile = _rootWorld->Get<Profile>();
  profile.agreedToPlayWithoutUserAuth = true;
  profile.Manager->Save(false);
}

// Behind it waits the run, or the main menu.
Engine::Task<> Loader::Explain(FailureMessage message) {
  const FailureScreen::Failure failure{.what = message.what, .why = message.mistake, .canGoOn = true};
  co_await _failure->Ask(failure);
}

void Loader::Update() {
  if (_services.platform) {
    _services.platform->Update();
    _services.lifecycle->Update();
  }
  _rootWorld->Update(Clock::unscaledDeltaTime());
  _inputWorld->Update(Clock::unscaledDeltaTime());
  if (_run) _run->Update(Clock::deltaTime());
}

void Loader::FixedUpdate() {
  if (_run) _run->FixedUpdate(Clock::fixedStep);
}

void Loader::OnApplicationFocus(bool hasFocus) {
  if (_services.lifecycle) _services.lifecycle->OnFocusChanged(hasFocus);
  if (hasFocus) return;
  KeepAll();  // a phone may end the program from here without a word
}

void Loader::OnApplicationQuit() {
  const std::string mistake = KeepAll();
  if (mistake.empty()) return;
  using Core::TextUtils::HandleKey;
  Application::tell(fmt::format("{}\n{}\n\n{}", HandleKey("Failure.NothingKept"), mistake,
                                HandleKey("Failure.NothingKept.AtTheEnd")));
  KeepAll();
}

// The profile and the run, each on its own. Returns why one of them can't be written; mostly nothing.
std::string Loader::KeepAll() {
  std::string mistake;
  try {
    const auto* profile = _rootWorld->GetWorld()->TryGet<Profile>();
    if (profile && profile->Manager) profile->Manager->Save(true);
  } catch (const std::exception& error) {
    Log::exception(error);
    mistake = error.what();
  }
  const std::string ofRun = _run ? _run->Keep() : "";
  return mistake.empty() ? ofRun : mistake;
}

void Loader::OnDestroy() {
  _run.reset();
  _standing.reset();
  _achievements.reset();
  _inputWorld.reset();
  _rootWorld.reset();
  _services = {};
}

}  // namespace App
