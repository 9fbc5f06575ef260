#pragma once
// The music, which plays from the start to the end of the program: a playlist for each thing that the player does, and
// in fights a second layer once the room is full. It steps back while a run waits or the player is elsewhere.

#include "data/CoreComponents.h"
#include "ecs/EntityContainers.h"
#include "ecs/World.h"
#include "sound/SoundSetup.h"

namespace ScenoComponents {

// On the panel of a screen: the playlist that plays while it is open.
struct ScreenMusic final : Engine::Component {
  std::string playlist;

  void OnEnable() override;

  EDITOR(ScreenMusic, Component, playlist)
};

}  // namespace ScenoComponents

namespace Managers {

class MusicManager {
 public:
  SAVED(Never)
  MusicManager(Norvec::World& root, const ScenoComponents::MusicSetup* setup);
  virtual ~MusicManager() = default;

  // Fades the music to a level, in addition to the volume that the player has set.
  void Fade(float level, float seconds);
  void FadeIn() { Fade(1, _setup.FadeTime); }
  void FadeOut() { Fade(_setup.FadeOutVolume, _setup.FadeTime); }

  void Follow(const ScenoComponents::ScreenMusic& screen) { _screens.push_back(&screen); }

 private:
  void SetFocus(bool hasFocus);
  void EnterRun(Norvec::World* game);
  // Once a frame.
  void Choose();
  std::string PlaylistOfRun();
  void ShowCrowd();

  const ScenoComponents::MusicSetup& _setup;
  float _level = 1;
  bool _hasFocus = true;
  bool _isWaiting = false;  // in a run that stands still
  bool _isOnScreen = false;
  std::string _playlist;
  std::vector<Engine::Ref<const ScenoComponents::ScreenMusic>> _screens;  // the last one is on top

  Norvec::World* _game = nullptr;
  Norvec::EntitySet* _units = nullptr;
  bool _hasMetBoss = false;
  bool _isCrowded = false;
  Norvec::Subscription _volume, _inputWorld, _gameWorld, _focus, _activeScreen, _frame;
};

}  // namespace Managers
