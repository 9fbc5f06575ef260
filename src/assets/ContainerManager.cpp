#include "assets/ContainerManager.h"

#include "engine/Log.h"
#include "engine/audio/Sound.h"

namespace DataAccess::AssetContainers {

using Engine::Record;
using Engine::SpriteSheet;
using Engine::Task;
using Engine::Template;
namespace Assets = Engine::Assets;

namespace {

constexpr float TIMEOUT = 5;  // seconds

// Views ask for sprites of these by name, and nobody could tell a missing sheet from a missing sprite.
const std::vector<std::string> NEEDED_SHEETS = {
    "Icons/CardHolders",
    "Icons/DisabledCardHolders",
    "Icons/DeckBuilderCardHolders",
    "Icons/Tags",
    "Icons/TooltipTags",
    "Icons/Skills",
    "Icons/SecretSkills",
    "Icons/Avatars",
    "Icons/Statuses",
    "Icons/HUD/Arrows",
    "Icons/HUD/ArrowColors",
    "Icons/HUD/TimerBlock/TextBackground",
    "Icons/Decbuilder/SecretPanel/holders",
    "Icons/Decbuilder/SecretPanel/tags",
    "Icons/Deckbuilder/Decks",
    "ControllerIcons/PS",
    "ControllerIcons/SteamDeck",
    "ControllerIcons/Switch",
    "ControllerIcons/XBOX",
    "Units/Shadows",
    "Maps/Obstacles",
};

template <class T>
Task<> loadFolder(std::string folder) {
  co_await Assets::loadGroup<T>(folder);
}

Task<> loadNeededSheets() {
  std::vector<Task<std::shared_ptr<const SpriteSheet>>> loads;
  for (const std::string& address : NEEDED_SHEETS) loads.push_back(Assets::loadAsync<SpriteSheet>(address));
  return Engine::whenAll(std::move(loads));
}

template <class T>
const T& settingsOf(const AssetContainer<Record<T>>& settings, std::string_view name, std::string_view otherwise) {
  const Record<T>* own = settings.TryGetValue(name);
  return own ? own->value : settings.Get(otherwise).value;
}

}  // namespace

AnimationContainer& AnimationsContainer::GetContainer(const std::string& key) {
  std::unique_ptr<AnimationContainer>& container = _map[key];
  if (!container) {
    AnimationContainer* backup = _backup.empty() || key == _backup ? nullptr : &GetContainer(_backup);
    container = std::make_unique<AnimationContainer>(Assets::tryLoad<SpriteSheet>(_folder + "/" + key), backup);
  }
  return *container;
}

ContainerManager& ContainerManager::Instance() {
  static ContainerManager instance;
  return instance;
}

Task<> ContainerManager::Load() {
  if (!_loading || (_loading.IsDone() && !_isInitialized)) _loading = LoadAll();
  return _loading;
}

Task<> ContainerManager::LoadAll() {
  Engine::Log::message("Loading containers...");
  _isLoading = true;
  std::vector<Task<>> loads{loadNeededSheets()};
  for (const char* folder : {"Transitions", "Projectiles", "Pickups", "Effects", "UI"})
    loads.push_back(loadFolder<SpriteSheet>(folder));
  for (const char* folder : {"Templates", "UI/HUD", "UI/Screens", "Pools"})
    loads.push_back(loadFolder<Template>(folder));
  loads.push_back(loadFolder<Engine::Texture>("Gradients"));
  loads.push_back(loadFolder<Engine::Font>("Fonts"));
  loads.push_back(loadFolder<Record<Data::Assets::Units::Settings>>("Settings/Units"));
  loads.push_back(loadFolder<Record<Data::Assets::Projectiles::Settings>>("Settings/Projectiles"));

  loadFolder<Engine::Sound>("Sounds");  // nobody waits for them, but read in a fight they would hold frames back

  const Task<> all = Engine::whenAll(loads);
  while (!co_await Engine::waitFor(all, TIMEOUT)) {
    Finished(false);
    Engine::Log::message("Loading containers...");
  }
  _isLoading = false;
  _isInitialized = !all.HasFailed();
  if (_isInitialized) Engine::Log::message("All containers loaded.");
  Finished(_isInitialized);
  co_await all;
}

void ContainerManager::Release() {
  _containers = {};
  _loading = {};
  _isInitialized = false;
}

AnimationContainer& ContainerManager::GetAnimationsContainer(AnimationContainerGroup group, const std::string& key) {
  switch (group) {
    case AnimationContainerGroup::ProjectileTransitions:
      return ProjectileTransitions().GetContainer(key);
    case AnimationContainerGroup::EffectsTransitions:
      return EffectsTransitions().GetContainer(key);
    case AnimationContainerGroup::DropTransitions:
      return DropTransitions().GetContainer(key);
    case AnimationContainerGroup::SimpleEffectContainer:
      return SimpleEffectContainer();
    case AnimationContainerGroup::UnitTransitions:
      if (Engine::enumFromName<Global::UnitClass>(key)) return UnitTransitions().GetContainer(key);
      throw Engine::ArgumentError(fmt::format("There is no unit class \"{}\"", key));
  }
  throw Engine::OutOfRangeError(fmt::format("There is no group {} of animations", static_cast<int>(group)));
}

const Data::Assets::Units::Settings& ContainerManager::UnitSettings(Global::UnitClass unitClass) {
  return settingsOf(All().unitSettings, Engine::enumName(unitClass), "Universal");
}

const Data::Assets::Projectiles::Settings& ContainerManager::ProjectileSettings(const std::string& address) {
  return settingsOf(All().projectileSettings, address, "Default");
}

}  // namespace DataAccess::AssetContainers
