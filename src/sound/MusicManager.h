#pragma once
// The music, which plays from the start to the end of the program. It steps back while the player is elsewhere.

#include "ecs/World.h"
#include "sound/SoundSetup.h"

namespace Managers {

class MusicManager {
 public:
  SAVED(Never)
  MusicManager(Norvec::World& root, const ScenoComponents::MusicSetup* setup);
  virtual ~MusicManager() = default;

  // To a level, in seconds. The player's setting holds besides.
  void Fade(float level, float seconds);
  void FadeIn() { Fade(1, _setup.FadeTime); }
  void FadeOut() { Fade(_setup.FadeOutVolume, _setup.FadeTime); }

 private:
  void SetFocus(bool hasFocus);

  const ScenoComponents::MusicSetup& _setup;
  float _level = 1;
  Norvec::Subscription _volume, _inputWorld, _focus;
};

}  // namespace Managers
