#pragma once
// All content that the game reads while it runs, loaded before it begins: templates, clips, settings. Typed views of
// the asset catalogue, by the names that rows and code use.

#include <set>

#include "assets/AnimationContainer.h"
#include "data/Settings.h"
#include "engine/scene/Template.h"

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

class TemplateContainer {
 public:
  explicit TemplateContainer(std::string folder) : _folder(std::move(folder)) {}

  const Engine::SceneObject& Get(std::string_view name) const;  // raises a ContentError when it is missing
  const Engine::SceneObject* TryGetValue(std::string_view name) const;

  const Engine::SceneObject& EnemyTemplate() const { return Get("Enemy"); }
  const Engine::SceneObject& DropTemplate() const { return Get("Pickup"); }
  const Engine::SceneObject& SimpleEffectTemplate() const { return Get("SimpleEffect"); }
  const Engine::SceneObject& EffectTemplate() const { return Get("Effect"); }
  const Engine::SceneObject& CursorTemplate() const { return Get("Cursor"); }

 private:
  std::string _folder;
};

class ContainerManager {
 public:
  static ContainerManager& Instance();

  // Reads everything. False, with the mistakes in the log, when something is missing or broken; then try again.
  Engine::Task<bool> Load();
  bool IsInitialized() const { return _isInitialized; }
  Engine::Event<bool> Finished;  // how each attempt to load ended
  void Release();                // before the program ends
  // Keeps what is handed out as a reference.
  template <class T>
  const T& Hold(const std::shared_ptr<const T>& asset) {
    _held.insert(asset);
    return *asset;
  }

  static TemplateContainer& Templates() { return Instance()._templates; }
  static TemplateContainer& UnitTemplates() { return Instance()._unitTemplates; }  // by class
  static TemplateContainer& UI() { return Instance()._ui; }
  static AnimationsContainer& UnitTransitions() { return Instance()._unitTransitions; }
  static AnimationsContainer& ProjectileTransitions() { return Instance()._projectileTransitions; }
  static AnimationsContainer& DropTransitions() { return Instance()._dropTransitions; }
  static AnimationsContainer& EffectsTransitions() { return Instance()._effectsTransitions; }
  static AnimationContainer& SimpleEffectContainer() { return EffectsTransitions().GetContainer("Simple"); }

  // How units and projectiles look and behave; the default ones for those without settings of their own.
  static const Data::Assets::Units::Settings& UnitSettings(Global::UnitClass unitClass);
  static const Data::Assets::Projectiles::Settings& ProjectileSettings(const std::string& address);

 private:
  TemplateContainer _templates{"Templates"}, _unitTemplates{"Templates/Units"}, _ui{"UI/HUD"};
  AnimationsContainer _unitTransitions{"Transitions", "Universal"};
  AnimationsContainer _projectileTransitions{"Projectiles"}, _dropTransitions{"Pickups"},
      _effectsTransitions{"Effects"};
  std::set<std::shared_ptr<const void>> _held;
  bool _isInitialized = false;
};

}  // namespace DataAccess::AssetContainers
