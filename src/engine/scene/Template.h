#pragma once
// An object as a content file describes it. Its original is there to be copied; handles to it hold as long as the
// template is in use.
//
//   { "name": "Enemy", "layer": "Units",
//     "EcsEntity": {}, "UnitAnimatorHost": { "_collider": "@self", "_shadow": "@shadow" },
//     "children": [ { "name": "shadow", "position": [0, 0, 1], "SpriteRenderer": { "sprite": "Units/Shadows/M" } } ] }
//
// Lower-case keys describe the object: name, tag, layer, active, position, rotation (degrees), scale, children,
// template. Capitalised keys are its components, in order; a second one of a class is "Hotkey#2". "template" places
// another template and overrides what follows; children of the same name are overridden in turn, others added.

#include <deque>
#include <memory>

#include "engine/scene/Assets.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

class Sprite;

struct Template final : Asset {
  static constexpr std::array extensions{".json", ".tmj"};
  static bool Accepts(const std::filesystem::path& file);
  static std::shared_ptr<Template> Read(const AssetFile& file);
  void Finish();
  ~Template() override;

  SceneObject& GetOriginal() const { return *_original; }
  bool HasOriginal() const { return static_cast<bool>(_original); }  // false while its objects are being made
  bool IsComplete() const { return _isComplete; }                    // false while its own fields are still being read

 private:
  bool IsMap() const { return _file.ends_with(".tmj"); }

  std::shared_ptr<const void> _json;                 // until it is finished
  std::shared_ptr<const std::deque<Sprite>> _tiles;  // the same, of maps
  std::string _file;
  Ref<SceneObject> _original;
  bool _isComplete = false;
};

}  // namespace Engine
