#include "assets/ContainerManager.h"

#include "engine/Log.h"
#include "engine/scene/Record.h"

namespace DataAccess::AssetContainers {

using Engine::Record;
using Engine::SpriteSheet;
using Engine::Template;
namespace Assets = Engine::Assets;

namespace {

// Null when there is none.
template <class T>
std::shared_ptr<const T> find(const std::string& address) {
  return Engine::Detail::hasFile(Engine::Detail::assetKind<T>(), address) ? Assets::load<T>(address) : nullptr;
}

template <class T>
const T& settingsOf(const std::string& folder, std::string_view name, std::string_view otherwise) {
  const auto own = find<Record<T>>(fmt::format("{}/{}", folder, name));
  return ContainerManager::Instance()
      .Hold(own ? own : Assets::load<Record<T>>(fmt::format("{}/{}", folder, otherwise)))
      .value;
}

}  // namespace

AnimationContainer& AnimationsContainer::GetContainer(const std::string& key) {
  std::unique_ptr<AnimationContainer>& container = _map[key];
  if (!container) {
    AnimationContainer* backup = _backup.empty() || key == _backup ? nullptr : &GetContainer(_backup);
    container = std::make_unique<AnimationContainer>(find<SpriteSheet>(_folder + "/" + key), backup);
  }
  return *container;
}

const Engine::SceneObject& TemplateContainer::Get(std::string_view name) const {
  return ContainerManager::Instance().Hold(Assets::load<Template>(fmt::format("{}/{}", _folder, name))).GetOriginal();
}

const Engine::SceneObject* TemplateContainer::TryGetValue(std::string_view name) const {
  const auto found = find<Template>(fmt::format("{}/{}", _folder, name));
  return found ? &ContainerManager::Instance().Hold(found).GetOriginal() : nullptr;
}

ContainerManager& ContainerManager::Instance() {
  static ContainerManager instance;
  return instance;
}

Engine::Task<bool> ContainerManager::Load() {
  const auto hold = [this](auto assets) { _held.insert(assets.begin(), assets.end()); };
  try {
    for (const char* folder : {"Transitions", "Projectiles", "Pickups", "Effects", "Units", "Icons", "UI"})
      hold(co_await Assets::loadGroup<SpriteSheet>(folder));
    hold(co_await Assets::loadGroup<Template>("Templates"));
    hold(co_await Assets::loadGroup<Record<Data::Assets::Units::Settings>>("Settings/Units"));
    hold(co_await Assets::loadGroup<Record<Data::Assets::Projectiles::Settings>>("Settings/Projectiles"));
    _isInitialized = true;
  } catch (const std::exception& error) {
    Engine::Log::exception(error);
  }
  Finished(_isInitialized);
  co_return _isInitialized;
}

void ContainerManager::Release() {
  for (AnimationsContainer* clips :
       {&_unitTransitions, &_projectileTransitions, &_dropTransitions, &_effectsTransitions})
    clips->Release();
  _held.clear();
  _isInitialized = false;
}

const Data::Assets::Units::Settings& ContainerManager::UnitSettings(Global::UnitClass unitClass) {
  return settingsOf<Data::Assets::Units::Settings>("Settings/Units", Engine::enumName(unitClass), "Universal");
}

const Data::Assets::Projectiles::Settings& ContainerManager::ProjectileSettings(const std::string& address) {
  return settingsOf<Data::Assets::Projectiles::Settings>("Settings/Projectiles", address, "Default");
}

}  // namespace DataAccess::AssetContainers
