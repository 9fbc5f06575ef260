#pragma once
// Begins, stops, resumes and ends runs, as messages on the input world ask. While a run is being replaced the input
// rests. If the new one can't be built, the player hears why, and the old one goes on; without one the main menu opens.
// Whenever a run stands still it is written to a file, from which the player goes on if the program ends. The file goes
// when the run ends or another one begins.

#include "app/GameWorld.h"
#include "engine/FunctionRef.h"
#include "save/ProfileManager.h"
#include "save/RunSaving.h"
#include "worlds/InteractionManager.h"

namespace App {

class RunControl {
 public:
  explicit RunControl(WorldManager& input);
  ~RunControl() { End(); }

  void Update(float dt);
  void FixedUpdate(float dt);
  // Nobody fights while the player is in another window, or has lost his pad: the game's menu opens, if need be as soon
  // as a scene is over.
  void SetAway(bool isAway);
  // Saves the run for the next time, if there is one under way; who wants it at once has saved the profile before.
  // Returns why that fails; mostly nothing.
  std::string Keep(Save::SavePace pace = Save::SavePace::AtOnce);

  // From when on the most recent run may begin.
  void SetReady(bool isReady) { _isReady = isReady; }

 private:
  using Action = std::function<void()>;

  template <class M>
  void On(std::function<void(const M&)> handler) {
    _subscriptions.push_back(_input.GetWorld()->Subscribe(std::move(handler)));
  }

  void BeginRecent();
  // `create` makes the new run's world. `failure` is what to tell the player if it can't be built.
  bool Replace(const Action& create, const std::string& failure);
  std::optional<std::string> Build(const Action& create);  // what went wrong
  void Stop();
  void Resume();
  void Pause();  // opens the game's menu, unless the run stands still already
  void End();
  // Whoever wants another run while this one is decided comes to its results at once, and goes on from there. Returns
  // whether he does.
  bool Conclude();
  void BringBackDecided();  // the kept run, when the program ended before the results came
  // Runs end and begin when all systems have had their turn, never below one that is at work, nor while others still
  // hear that a run is won or lost. The last action counts.
  void AfterWork(Action action);
  void GoOn();
  void Work(Engine::FunctionRef<void()> systems);

  WorldManager& _input;
  GameWorld _game;
  std::unique_ptr<Managers::InteractionManager> _interactions;
  std::vector<Norvec::Subscription> _subscriptions;
  bool _isReady = false, _isWorking = false, _isEnding = false, _isToBeKept = false, _isAway = false;
  Action _afterWork;
  Save::ProfileManager& _profile;
};

}  // namespace App
