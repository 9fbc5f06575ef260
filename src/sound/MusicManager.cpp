#include "sound/MusicManager.h"

#include "data/Messages.h"
#include "data/Persistence.h"
#include "engine/audio/Audio.h"
#include "worlds/WorldManager.h"

namespace Managers {

using namespace Data::Messages;
using Engine::Audio;

static const ScenoComponents::MusicSetup& orDefaults(const ScenoComponents::MusicSetup* setup) {
  static const ScenoComponents::MusicSetup defaults;
  return setup ? *setup : defaults;
}

MusicManager::MusicManager(Norvec::World& root, const ScenoComponents::MusicSetup* setup) : _setup(orDefaults(setup)) {
  _volume = root.Subscribe<ChangeMusicVolumeMessage>(
      [](const auto& message) { Audio::Get().SetPlaylistVolume(message.volume); });
  Audio::Get().SetPlaylistVolume(root.Get<Data::Components::Settings>().MusicVolume);
  _inputWorld = WorldManager::SubscribeWorld(Data::Worlds::INPUT, [this](Norvec::World* input) {
    _focus.Dispose();
    if (input) _focus = input->Subscribe<FocusMessage>([this](const auto& message) { SetFocus(message.hasFocus); });
  });
  Audio::Get().StartPlaylist(_setup.Playlist);
}

void MusicManager::Fade(float level, float seconds) {
  _level = level;
  Audio::Get().FadePlaylist(level, seconds);
}

void MusicManager::SetFocus(bool hasFocus) {
  Audio::Get().FadePlaylist(hasFocus ? _level : std::min(_level, _setup.UnfocusVolume), _setup.FadeTime);
}

}  // namespace Managers
