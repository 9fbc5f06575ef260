#pragma once
// Begins, stops, resumes and ends runs, as messages on the input world ask. While a run is being replaced the input
// rests. If a run can't be built, what there is of it goes, the input resumes and the main menu opens.

#include "app/GameWorld.h"
#include "worlds/InteractionManager.h"

namespace App {

class RunControl {
 public:
  explicit RunControl(WorldManager& input);
  ~RunControl() { End(); }

  void Update(float dt) { _game.Update(dt); }
  void FixedUpdate(float dt);
  // Opens the game's menu, unless the run stands still already.
  void Pause();

  // From when on the most recent run may begin.
  void SetReady(bool isReady) { _isReady = isReady; }

 private:
  template <class M>
  void On(std::function<void(const M&)> handler) {
    _subscriptions.push_back(_input.GetWorld()->Subscribe(std::move(handler)));
  }

  void Begin(const std::function<void()>& create);
  void BeginRecent();
  void Stop();
  void Resume();
  void End();
  void EndSoon();

  WorldManager& _input;
  GameWorld _game;
  std::unique_ptr<Managers::InteractionManager> _interactions;
  std::vector<Norvec::Subscription> _subscriptions;
  bool _isReady = false;
  bool _isInFixedUpdate = false, _shouldEnd = false, _isEnding = false;
};

}  // namespace App
