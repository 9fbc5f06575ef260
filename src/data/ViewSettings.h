#pragma once
// How units and projectiles look and behave on screen, authored beside their templates and found by unit class or
// projectile address. Whoever has no record of its own uses the default one.

#include "data/Relationships.h"
#include "engine/draw/SpriteDrawMode.h"
#include "engine/scene/SceneObject.h"

namespace Data::Assets {

// The trail of particles behind a projectile or shock wave, as it is saved.
struct TraceData {
  std::string effectLink;  // name of the effect row; none: no trail
  Num spawnDiapason, width, spawnStep, effectTime;
};

struct TraceDataDTO {
  std::string effectLink;
  float spawnDiapason = 0.4f, width = 20, spawnStep = 10, effectTime = 0.5f;

  operator TraceData() const { return {effectLink, spawnDiapason, width, spawnStep, effectTime}; }
};

namespace Units {

struct Settings {
  Engine::Ref<const Engine::SceneObject> _template;
  bool _blinkOnHit = true;
  bool _destroyAfterDeath = false;  // else a corpse stays, where the player wants them
};

}  // namespace Units

namespace Projectiles {

struct Settings {
  bool _canFlip = false;
  bool _canRotate = true;
  bool _staticRotationAfterSpawn = false;  // keeps the direction it was first turned to
  int32_t _renderHeight = 10;              // above the ground
  UnitShadow _shadow = UnitShadow::None;
  Engine::Ref<const Engine::SceneObject> _template;
  TraceDataDTO _traceData;

  // Rays only.
  bool _isRay = false;
  bool _holdAngle = false;  // towards the source
  float _startRadius = 0;   // distance from the source at which the ray begins
  bool _followSight = false;
  bool _chainTogether = false;  // with its duplicates
  Engine::SpriteDrawMode _drawMode = Engine::SpriteDrawMode::Tiled;
  float _rayHeight = 0;  // its width on screen; 0: that of the sprite
  float _lifetimeAfterExplosion = 0;
};

}  // namespace Projectiles

}  // namespace Data::Assets
