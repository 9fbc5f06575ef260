#pragma once
// What the start scene says about loudness. Curves lead from the player's setting, 0 to 1, to a volume.

#include <map>

#include "engine/loop/Curve.h"
#include "engine/scene/Component.h"

namespace ScenoComponents {

struct SoundSetup final : Engine::Component {
  Engine::Curve AllBusesSoundsVolume;                 // of every bus, by the setting of the music
  std::map<std::string, Engine::Curve> BusVolumes;    // what is left of that, by bus
  std::map<std::string, Engine::Curve> MixerVolumes;  // up to 2, which is twice as loud as recorded

  EDITOR(SoundSetup, Component, AllBusesSoundsVolume, BusVolumes, MixerVolumes)
};

struct MusicSetup final : Engine::Component {
  std::string Playlist = "new playlist";
  float FadeOutVolume = 0.5f;
  float FadeTime = 0.5f;  // seconds
  float UnfocusVolume = 0.15f;

  EDITOR(MusicSetup, Component, Playlist, FadeOutVolume, FadeTime, UnfocusVolume)
};

}  // namespace ScenoComponents
