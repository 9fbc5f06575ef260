#pragma once
// Warns of mini-bosses, who don't decide the level: a face appears some seconds before one comes, fills as he draws
// near, and goes when he dies.

#include <deque>

#include "ecs/EntityContainers.h"
#include "ui/ImageClips.h"

namespace Hud {

using Data::Entity;
using Engine::Ref;
using Engine::SceneObject;

class MiniBossIcon final : public Engine::Component {
 public:
  void SetProgress(float part);
  void Arrive();
  void Die();  // and is gone soon

 private:
  Ref<Engine::Image> _fillImage;
  Ref<SceneObject> _timerRoot;  // what is seen until he is there
  Ref<UI::ImageClips> _anim;
  EDITOR(MiniBossIcon, Component, _fillImage, _timerRoot, _anim)
};

class MiniBossPanel final : public Engine::Component {
 public:
  void Start() override;
  void Update() override;

 private:
  struct SpawnPoint {
    float time;  // of the run, in seconds
    Ref<MiniBossIcon> icon;
  };

  void OnNewRun(Norvec::World* game);
  void Predict(float now);
  MiniBossIcon& AddIcon();

  float _timeBeforeSpawn = 10;
  Ref<SceneObject> _template, _iconsRoot;

  Norvec::World* _game = nullptr;
  std::unique_ptr<Norvec::EntitySet> _rules, _dying;
  std::vector<SpawnPoint> _spawnPoints;    // still to come, the next one first
  std::deque<Ref<MiniBossIcon>> _arrived;  // the oldest first
  int _deaths = 0;                         // not shown yet
  bool _isOutdated = false;                // waves have come or gone since the prediction
  std::vector<Norvec::Subscription> _subscriptions;

  EDITOR(MiniBossPanel, Component, _timeBeforeSpawn, _template, _iconsRoot)
};

}  // namespace Hud
