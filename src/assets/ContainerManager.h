#pragma once
// All content that the game reads while it runs, loaded before it begins: templates, clips, settings. Typed views of
// the asset catalogue, by the names that rows and code use.

#include "assets/AnimationContainer.h"
#include "data/Settings.h"
#include "engine/scene/Template.h"
#include "engine/text/Font.h"

namespace DataAccess::AssetContainers {

// The sheets of a folder, by name.
class AnimationsContainer {
 public:
  // Whoever lacks a sheet or clip takes the backup's.
  explicit AnimationsContainer(std::string folder, std::string backup = {})
      : _folder(std::move(folder)), _backup(std::move(backup)) {}

  AnimationContainer& GetContainer(const std::string& key);
  AnimationContainer& GetContainer(Global::UnitClass unitClass) {
    return GetContainer(std::string(Engine::enumName(unitClass)));
  }
  void Release() { _map.clear(); }

 private:
  std::string _folder, _backup;
  std::map<std::string, std::unique_ptr<AnimationContainer>> _map;
};

// What stands in one folder, by name. A sprite's name follows that of its sheet: "Statuses/Burning".
template <class T>
class AssetContainer {
 public:
  explicit AssetContainer(std::string folder) : _folder(std::move(folder)) {}

  const T* TryGetValue(std::string_view name) const {
    return Engine::Assets::tryLoad<T>(fmt::format("{}/{}", _folder, name)).get();
  }
  const T* TryGetValue(std::string_view group, std::string_view name) const {
    return TryGetValue(fmt::format("{}/{}", group, name));
  }
  const T& Get(std::string_view name) const {  // raises a ContentError when it is missing
    return *Engine::Assets::load<T>(fmt::format("{}/{}", _folder, name));
  }

 private:
  std::string _folder;
};

class TemplateContainer {
 public:
  explicit TemplateContainer(std::string folder) : _templates(std::move(folder)) {}

  const Engine::SceneObject& Get(std::string_view name) const { return _templates.Get(name).GetOriginal(); }
  const Engine::SceneObject* TryGetValue(std::string_view name) const {
    const Engine::Template* found = _templates.TryGetValue(name);
    return found ? &found->GetOriginal() : nullptr;
  }

  const Engine::SceneObject& PlayerTemplate() const { return Get("Player"); }
  const Engine::SceneObject& EnemyTemplate() const { return Get("Enemy"); }
  const Engine::SceneObject& DropTemplate() const { return Get("Pickup"); }
  const Engine::SceneObject& SimpleEffectTemplate() const { return Get("SimpleEffect"); }
  const Engine::SceneObject& EffectTemplate() const { return Get("Effect"); }
  const Engine::SceneObject& BulletTemplate() const { return Get("Bullet"); }
  const Engine::SceneObject& RayTemplate() const { return Get("BulletRay"); }
  const Engine::SceneObject& WatermelonTemplate() const { return Get("Watermelon"); }
  const Engine::SceneObject& CursorTemplate() const { return Get("Cursor"); }

 private:
  AssetContainer<Engine::Template> _templates;
};

ENUM(AnimationContainerGroup, ProjectileTransitions, EffectsTransitions, DropTransitions, SimpleEffectContainer,
     UnitTransitions)

class ContainerManager {
 public:
  static ContainerManager& Instance();

  // Reads everything, once however many ask. Raises the first mistake when something is missing or broken; then it may
  // be tried again.
  Engine::Task<> Load();
  bool IsInitialized() const { return _isInitialized; }
  bool IsLoading() const { return _isLoading; }
  // True when all is loaded. False when that failed, and every five seconds while it takes longer.
  Engine::Event<bool> Finished;
  void Release();  // before the program ends

  static TemplateContainer& Templates() { return Instance()._templates; }
  static TemplateContainer& UnitTemplates() { return Instance()._unitTemplates; }  // by class
  static TemplateContainer& Maps() { return Instance()._maps; }
  static TemplateContainer& UI() { return Instance()._ui; }
  static TemplateContainer& Pools() { return Instance()._pools; }
  static AssetContainer<Engine::Sprite>& Icons() { return Instance()._icons; }
  static AssetContainer<Engine::Sprite>& ControllerIcons() { return Instance()._controllerIcons; }
  static AssetContainer<Engine::Sprite>& Shadows() { return Instance()._shadows; }
  static AssetContainer<Engine::Texture>& Gradients() { return Instance()._gradients; }
  static AssetContainer<Engine::Font>& Fonts() { return Instance()._fonts; }

  static AnimationsContainer& UnitTransitions() { return Instance()._unitTransitions; }
  static AnimationsContainer& ProjectileTransitions() { return Instance()._projectileTransitions; }
  static AnimationsContainer& DropTransitions() { return Instance()._dropTransitions; }
  static AnimationsContainer& EffectsTransitions() { return Instance()._effectsTransitions; }
  static AnimationContainer& SimpleEffectContainer() { return EffectsTransitions().GetContainer("Simple"); }
  static AnimationContainer& ObstaclesTransitions() { return Instance()._mapTransitions.GetContainer("Obstacles"); }
  // The key is a unit's class, a projectile's address and so on; simple effects have but one container.
  static AnimationContainer& GetAnimationsContainer(AnimationContainerGroup group, const std::string& key);

  // How units and projectiles look and behave; the default ones for those without settings of their own.
  static const Data::Assets::Units::Settings& UnitSettings(Global::UnitClass unitClass);
  static const Data::Assets::Projectiles::Settings& ProjectileSettings(const std::string& address);

 private:
  Engine::Task<> LoadAll();

  TemplateContainer _templates{"Templates"}, _unitTemplates{"Templates/Units"}, _maps{"Maps"}, _ui{"UI/HUD"},
      _pools{"Pools"};
  AssetContainer<Engine::Sprite> _icons{"Icons"}, _controllerIcons{"ControllerIcons"}, _shadows{"Units/Shadows"};
  AssetContainer<Engine::Texture> _gradients{"Gradients"};
  AssetContainer<Engine::Font> _fonts{"Fonts"};
  AnimationsContainer _unitTransitions{"Transitions", "Universal"};
  AnimationsContainer _projectileTransitions{"Projectiles"}, _dropTransitions{"Pickups"},
      _effectsTransitions{"Effects"}, _mapTransitions{"Maps"};
  Engine::Task<> _loading;
  bool _isInitialized = false, _isLoading = false;
};

}  // namespace DataAccess::AssetContainers
