#pragma once
// Sounds by name. content/Audio.json lists them in groups; a group has one or more recordings, its variations, and
// plays through a bus. A bus belongs to a mixer, whose volume is set in decibels and by snapshots. Only so many sounds
// play at once: those of more important buses take the voices of others. Music comes from playlists. Without a device
// nothing is heard, and everything else is the same: sounds last as long as they would.
//
//   if (const auto voice = Audio::Get().Play("shop_buy", 0.5f)) voice->SetPan(-1);

#include <filesystem>
#include <limits>
#include <map>
#include <memory>
#include <random>
#include <string>
#include <string_view>
#include <vector>

#include "engine/audio/Sound.h"
#include "engine/loop/Loop.h"
#include "engine/loop/Task.h"

namespace Engine {

// Recordings that go by one name, and how they play.
struct SoundGroup {
  std::string bus;
  float volume = 1;
  bool loop = false;
  int voices = 8;
  int takes = 0;  // short for the variations "Sounds/name-1", "Sounds/name-2" and so on
  std::vector<std::string> variations;
};

// A volume on its way to another one.
class Fade {
 public:
  float GetValue() const { return _value; }
  float GetTarget() const { return _target; }
  void Set(float value) { To(value, 0); }
  void To(float value, float seconds, std::function<void()> done = {});
  void Step(float seconds);

 private:
  float _value = 1;
  float _target = 1;
  float _left = 0;
  std::function<void()> _done;
};

// One sound being played. It goes on by itself when nobody holds it; one that is paused ends then.
class Voice {
 public:
  bool IsPlaying() const { return _state == State::Playing; }
  bool IsPaused() const { return _state == State::Paused; }
  bool IsLooping() const { return _isLooping; }
  float GetLength() const { return _sound->GetLength() / _pitch; }  // seconds
  const std::string& GetVariation() const { return _sound->name; }

  float GetPan() const { return _pan; }
  void SetPan(float pan) { _pan = pan; }  // from -1, left, to 1, right; only sounds of one channel can be moved
  float GetVolume() const { return _volume.GetValue(); }
  void SetVolume(float volume) { _volume.Set(volume); }
  void FadeTo(float volume, float seconds, std::function<void()> done = {});

  void Pause();
  void Resume();
  void Stop();

  // Once, when the sound has ended or was stopped.
  Event<> Finished;

 private:
  friend class Audio;
  enum class State { Playing, Paused, Ended };

  std::shared_ptr<const Sound> _sound;
  const SoundGroup* _group = nullptr;  // none for the titles of playlists
  State _state = State::Playing;
  bool _isLooping = false;
  bool _isLayer = false;  // of a title
  float _pan = 0;
  float _pitch = 1;
  float _at = 0;  // seconds from its start
  Fade _volume;
  uint32_t _source = 0;  // none without a device
};

class Audio {
 public:
  explicit Audio(Loop& loop);
  ~Audio();
  Audio(const Audio&) = delete;
  Audio& operator=(const Audio&) = delete;
  static bool IsOpen();
  static Audio& Get();

  bool HasGroup(std::string_view group) const { return _groups.contains(group); }
  std::vector<std::string> GetVariations(std::string_view group) const;
  // Any variation but the last one, unless one is named. Nothing when there is no such group or variation, when all
  // voices are taken, when the group has only just begun to sound, or when its file is broken.
  std::shared_ptr<Voice> Play(std::string_view group, float volume = 1, std::string_view variation = {});
  void SetVolume(float setting);  // of all groups, from 0 to 1

  std::vector<std::string> GetBuses() const;
  bool HasBus(std::string_view bus) const { return _buses.contains(bus); }
  void FadeBus(std::string_view bus, float volume, float seconds);
  void StopMixer(std::string_view mixer, float seconds);  // ends all that it plays now

  bool HasUseFor(std::string_view sound) const;  // in a group, a playlist or as a layer

  std::vector<std::string> GetPlaylists() const;
  bool HasPlaylist(std::string_view playlist) const { return _playlists.contains(playlist); }
  // One title after the other, again and again, from where the playlist was left. The one before fades out and is kept
  // ready: whoever visits a shop soon comes back to the fight. A single title goes round without a pause.
  void StartPlaylist(std::string_view playlist, float seconds = 0);
  // From now on all start with the beginning of their first title; what plays now goes on.
  void RewindPlaylists();
  // Of the layer that some titles have besides, from 0 to 1.
  void FadeLayers(float volume, float seconds) { _layerFade.To(volume, seconds); }
  void FadePlaylist(float volume, float seconds) { _playlistFade.To(volume, seconds); }
  void SetPlaylistVolume(float setting);

  void SetParameter(std::string_view name, float decibels);  // "Effects_volume", of the mixer Effects
  void GoToSnapshot(std::string_view snapshot, float seconds);

  // Writes what would be heard from now on to a WAV file, and to a table beside it which sounds began when. For driven
  // runs, which have no device.
  void Record(const std::filesystem::path& file);

 private:
  struct Bus {
    std::string mixer;
    int priority = 0;
    float lowers = 1;  // what is left of all other buses and of the music while it sounds
    float gap = 0;     // seconds before a group can begin again: what falls together is one sound to ears, only louder
    float detune = 0;  // each sound is up to so many half tones higher or lower, by chance
    Fade volume;
  };
  struct Last {
    size_t variation;
    double time = -std::numeric_limits<double>::infinity();
  };
  struct Playlist {
    std::vector<std::string> titles;
    size_t next = 0;
    float at = 0;  // seconds from the beginning of that title
  };
  struct Title {
    const Playlist* playlist = nullptr;
    std::shared_ptr<Voice> voice, layer;
    bool isNextRead = false;
  };
  struct Recorded {
    std::string title;
    std::shared_ptr<const Sound> sound, layer;
  };
  struct Mixer {
    float decibels = 0;
    Fade snapshot;  // from 0 to 1
  };
  struct Written;
  struct Device;
  struct Recording;

  void Read();
  void Step(float seconds);
  void StepVoices(float seconds);
  void AskDevice(Voice& voice) const;
  void Hear();
  void Hear(Voice& voice);
  void Note(const Voice& voice);
  bool MakeRoom(int priority);
  std::shared_ptr<Voice> Start(std::shared_ptr<const Sound> sound, const SoundGroup* group, float volume);
  Task<Recorded> ReadTitle(std::string title);
  Task<void> ReadNextTitle();
  Task<void> PlayNextTitle();
  void FollowTitle();
  void LeaveTitle(float seconds);
  void ReturnTo(const Title& title);
  const Bus& BusOf(const Voice& voice) const;
  Bus& FindBus(std::string_view bus);

  std::map<std::string, SoundGroup, std::less<>> _groups;
  std::map<std::string, Bus, std::less<>> _buses;
  std::map<std::string, Mixer, std::less<>> _mixers;
  std::map<std::string, std::map<std::string, float>, std::less<>> _snapshots;
  std::map<std::string, Playlist, std::less<>> _playlists;
  std::map<std::string, std::string> _layers;  // by the title that they belong to

  std::map<std::string, std::shared_ptr<const Sound>> _sounds;  // by address, once they were played; none if broken
  std::minstd_rand _chance;                                     // its own: what is heard changes nothing that happens
  std::map<const SoundGroup*, Last> _last;
  std::vector<std::shared_ptr<Voice>> _voices;
  size_t _mostVoices = 0;
  float _volume = 1;
  Fade _lowered;  // what is left of buses that don't lower others
  Fade _share;    // and of each sound among many

  Playlist* _playlist = nullptr;
  int _playlistStarts = 0;  // a title that is read for an earlier one comes too late
  Title _title, _leftTitle;
  Recorded _nextTitle;  // once this one is nearly over
  Subscription _titleEnd;
  Fade _playlistFade, _layerFade;
  float _playlistVolume = 1;

  std::unique_ptr<Device> _device;  // none when there is nothing to hear with
  std::unique_ptr<Recording> _recording;
  Subscription _step, _hear;
};

}  // namespace Engine
