#include "engine/audio/Audio.h"

#include <al.h>
#include <alc.h>

#include "engine/Errors.h"
#include "engine/Log.h"
#include "engine/Random.h"
#include "engine/loop/Clock.h"
#include "engine/scene/Record.h"

namespace Engine {
namespace {

Audio* current = nullptr;

float fromDecibels(float decibels) { return decibels <= -80 ? 0 : std::pow(10.f, decibels / 20); }

template <class Map>
std::vector<std::string> keysOf(const Map& map) {
  std::vector<std::string> keys;
  for (const auto& [key, value] : map) keys.push_back(key);
  return keys;
}

}  // namespace

void Fade::To(float value, float seconds, std::function<void()> done) {
  _target = value;
  _left = seconds;
  _done = std::move(done);
  if (seconds <= 0) Step(0);
}

void Fade::Step(float seconds) {
  if (_left > seconds) {
    _value += (_target - _value) * seconds / _left;
    _left -= seconds;
    return;
  }
  _left = 0;
  _value = _target;
  if (const auto done = std::exchange(_done, nullptr)) done();
}

void Voice::FadeTo(float volume, float seconds, std::function<void()> done) {
  if (_state != State::Ended) _volume.To(volume, seconds, std::move(done));
}

void Voice::Pause() {
  if (_state == State::Playing) _state = State::Paused;
}

void Voice::Resume() {
  if (_state == State::Paused) _state = State::Playing;
}

void Voice::Stop() {
  if (_state == State::Ended) return;
  _state = State::Ended;
  _volume.Set(_volume.GetValue());  // ends the fade: whoever waits for that may hold this voice
  Finished();
  Finished.Clear();
}

struct Audio::Device {
  ALCdevice* device = nullptr;
  ALCcontext* context = nullptr;
  std::map<const Sound*, ALuint> buffers;  // of sounds that the voices or groups hold

  static std::unique_ptr<Device> Open() {
    auto opened = std::make_unique<Device>();
    opened->device = alcOpenDevice(nullptr);
    if (opened->device) opened->context = alcCreateContext(opened->device, nullptr);
    if (!opened->context || !alcMakeContextCurrent(opened->context)) return nullptr;
    return opened;
  }
  ~Device() {
    for (const auto& [sound, buffer] : buffers) alDeleteBuffers(1, &buffer);
    alcMakeContextCurrent(nullptr);
    if (context) alcDestroyContext(context);
    if (device) alcCloseDevice(device);
  }

  ALuint BufferOf(const Sound& sound) {
    const auto [found, isNew] = buffers.try_emplace(&sound);
    if (isNew) {
      alGenBuffers(1, &found->second);
      alBufferData(found->second, sound.channels == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, sound.samples.data(),
                   static_cast<ALsizei>(sound.samples.size() * sizeof(int16_t)), sound.rate);
    }
    return found->second;
  }
  void Forget(const Sound& sound) {
    const auto found = buffers.find(&sound);
    if (found == buffers.end()) return;
    alDeleteBuffers(1, &found->second);
    buffers.erase(found);
  }
};

struct Audio::Written {
  struct Bus {
    std::string mixer;
    float volume = 1;
  };
  std::map<std::string, Bus> buses;
  std::map<std::string, Group> groups;
  std::map<std::string, std::vector<std::string>> alike;  // groups that sound like the one named first
  std::map<std::string, std::vector<std::string>> playlists;
  std::map<std::string, std::map<std::string, float>> snapshots;  // mixers' volumes, from 0 to 1
};

Audio::Audio(Loop& loop) {
  if (current) throw InvalidOperationError("There is an audio system already");
  Read();
  if (!loop.IsDriven()) _device = Device::Open();
  _step = loop.Devices.Subscribe([this] { Step(Clock::unscaledDeltaTime()); });
  _hear = loop.LateUpdate.Subscribe([this] { Hear(); });
  current = this;
}

Audio::~Audio() {
  current = nullptr;
  _titleEnd = {};  // no next one
  for (const std::shared_ptr<Voice>& voice : std::vector(_voices)) voice->Stop();
}

bool Audio::IsRunning() { return current; }

Audio& Audio::Get() {
  if (!current) throw InvalidOperationError("There is no audio system");
  return *current;
}

void Audio::Read() {
  const auto file = Assets::load<Record<Written>>("Audio");
  const Written& written = file->value;
  const auto fail = [](std::string_view key, std::string_view name, std::string_view missing, std::string_view what) {
    throw ContentError(fmt::format("Audio.json: {}.{}: there is no {} \"{}\"", key, name, missing, what));
  };
  for (const auto& [name, bus] : written.buses) {
    _mixers[bus.mixer];
    _buses[name].mixer = bus.mixer;
    _buses[name].volume.Set(bus.volume);
  }
  const std::vector<std::string> sounds = Assets::list<Sound>("");
  for (const auto& [name, group] : written.groups) {
    if (!_buses.contains(group.bus)) fail("groups", name, "bus", group.bus);
    Group& made = _groups.emplace(name, group).first->second;
    if (made.variations.empty()) made.variations = {"Sounds/" + name};
    for (const std::string& variation : made.variations)
      if (!std::ranges::binary_search(sounds, variation)) fail("groups", name, "sound", variation);
  }
  for (const auto& [model, names] : written.alike) {
    const auto found = _groups.find(model);
    if (found == _groups.end()) fail("alike", model, "group", model);
    for (const std::string& name : names) _groups.emplace(name, found->second);
  }
  for (const auto& [name, titles] : written.playlists)
    for (const std::string& title : titles)
      if (!std::ranges::binary_search(sounds, title)) fail("playlists", name, "sound", title);
  _playlists.insert(written.playlists.begin(), written.playlists.end());
  for (const auto& [name, volumes] : written.snapshots) {
    for (const auto& [mixer, volume] : volumes)
      if (!_mixers.contains(mixer)) fail("snapshots", name, "mixer", mixer);
    _snapshots.emplace(name, volumes);
  }
}

std::vector<std::string> Audio::GetGroups() const { return keysOf(_groups); }
std::vector<std::string> Audio::GetBuses() const { return keysOf(_buses); }

std::vector<std::string> Audio::GetVariations(std::string_view group) const {
  std::vector<std::string> names;
  if (const auto found = _groups.find(group); found != _groups.end())
    for (const std::string& address : found->second.variations) names.push_back(address.substr(address.rfind('/') + 1));
  return names;
}

std::shared_ptr<Voice> Audio::Play(std::string_view name, float volume, std::string_view variation) {
  const auto found = _groups.find(name);
  if (found == _groups.end()) return nullptr;
  const Group& group = found->second;
  const auto isTaken = [&](const auto& voice) {
    return voice->_group == &group && voice->_state != Voice::State::Ended;
  };
  if (std::ranges::count_if(_voices, isTaken) >= group.voices) return nullptr;

  size_t index = group.variations.size() == 1 ? 0 : Random::next() % group.variations.size();
  if (!variation.empty()) {
    const std::vector<std::string> names = GetVariations(name);
    index = static_cast<size_t>(std::ranges::find(names, variation) - names.begin());
    if (index == names.size()) return nullptr;
  }
  const std::string& address = group.variations[index];
  const auto [sound, isNew] = _sounds.try_emplace(address);
  if (isNew) {
    try {
      sound->second = Assets::load<Sound>(address);
    } catch (const ContentError& error) {
      Log::exception(error);  // and from then on it is silent
    }
  }
  return sound->second ? Start(sound->second, &group, volume) : nullptr;
}

std::shared_ptr<Voice> Audio::Start(std::shared_ptr<const Sound> sound, const void* group, float volume) {
  const auto voice = std::make_shared<Voice>();
  voice->_sound = std::move(sound);
  voice->_group = group;
  voice->_isLooping = group && static_cast<const Group*>(group)->loop;
  voice->_volume.Set(volume);
  _voices.push_back(voice);
  return voice;
}

Audio::Bus& Audio::FindBus(std::string_view bus) {
  const auto found = _buses.find(bus);
  if (found == _buses.end()) throw KeyNotFoundError(fmt::format("There is no bus \"{}\"", bus));
  return found->second;
}

void Audio::FadeBus(std::string_view bus, float volume, float seconds) { FindBus(bus).volume.To(volume, seconds); }
void Audio::SetBusPitch(std::string_view bus, float pitch) { FindBus(bus).pitch = pitch; }

void Audio::SetParameter(std::string_view name, float decibels) {
  constexpr std::string_view ending = "_volume";
  const auto mixer = name.ends_with(ending) ? _mixers.find(name.substr(0, name.size() - ending.size())) : _mixers.end();
  if (mixer == _mixers.end()) throw KeyNotFoundError(fmt::format("There is no mixer parameter \"{}\"", name));
  mixer->second.decibels = decibels;
}

void Audio::GoToSnapshot(std::string_view snapshot, float seconds) {
  const auto found = _snapshots.find(snapshot);
  if (found == _snapshots.end()) throw KeyNotFoundError(fmt::format("There is no mixer snapshot \"{}\"", snapshot));
  for (auto& [name, mixer] : _mixers) {
    const auto volume = found->second.find(name);
    mixer.snapshot.To(volume == found->second.end() ? 1 : volume->second, seconds);
  }
}

void Audio::StartPlaylist(std::string_view playlist) {
  const auto found = _playlists.find(playlist);
  if (found == _playlists.end()) throw KeyNotFoundError(fmt::format("There is no playlist \"{}\"", playlist));
  _titleEnd = {};
  if (_title) _title->Stop();
  ++_playlistStarts;
  _titles = &found->second;
  _nextTitle = 0;
  if (!_titles->empty()) PlayNextTitle((*_titles)[0]);
}

// Titles are long: they are read in the background and forgotten when they end.
Task<void> Audio::PlayNextTitle(std::string address) {
  const int start = _playlistStarts;
  const std::shared_ptr<const Sound> sound = co_await Assets::loadAsync<Sound>(address);
  if (current != this || start != _playlistStarts) co_return;
  Assets::forget<Sound>(address);
  _title = Start(sound, nullptr, 1);
  _titleEnd = _title->Finished.Subscribe([this] {
    _title = nullptr;
    _nextTitle = (_nextTitle + 1) % _titles->size();
    PlayNextTitle((*_titles)[_nextTitle]);
  });
}

// What ends here may start others.
void Audio::Step(float seconds) {
  for (auto& [name, bus] : _buses) bus.volume.Step(seconds);
  for (auto& [name, mixer] : _mixers) mixer.snapshot.Step(seconds);
  _playlistFade.Step(seconds);
  for (size_t i = 0, count = _voices.size(); i < count; ++i) {
    const std::shared_ptr<Voice> voice = _voices[i];
    const bool isHeld = voice.use_count() > 2;  // by others than the list and this walk
    if (voice->IsPaused() && !isHeld) voice->Stop();
    if (!voice->IsPlaying()) continue;
    voice->_volume.Step(seconds);
    const auto* group = static_cast<const Group*>(voice->_group);
    voice->_at += seconds * (group ? FindBus(group->bus).pitch : 1);
    if (voice->_at < voice->GetLength()) continue;
    if (voice->_isLooping) {
      voice->_at = std::fmod(voice->_at, voice->GetLength());
    } else {
      voice->Stop();
    }
  }
  std::erase_if(_voices, [this](const std::shared_ptr<Voice>& voice) {
    if (voice->_state != Voice::State::Ended) return false;
    if (voice->_source) alDeleteSources(1, &voice->_source);
    if (_device && !voice->_group) _device->Forget(*voice->_sound);
    return true;
  });
}

// Brings the device's sources in line with the voices.
void Audio::Hear() {
  if (!_device) return;
  for (const std::shared_ptr<Voice>& voice : _voices) {
    if (!voice->_source) {
      alGenSources(1, &voice->_source);
      if (alGetError() != AL_NO_ERROR) voice->_source = 0;  // the device has no more of them
      if (!voice->_source) continue;
      alSourcei(voice->_source, AL_BUFFER, static_cast<ALint>(_device->BufferOf(*voice->_sound)));
      alSourcei(voice->_source, AL_LOOPING, voice->_isLooping);
      alSourcei(voice->_source, AL_SOURCE_RELATIVE, true);
    }
    float volume = voice->GetVolume(), pitch = 1;
    if (const auto* group = static_cast<const Group*>(voice->_group)) {
      const Bus& bus = FindBus(group->bus);
      const Mixer& mixer = _mixers[bus.mixer];
      volume *=
          _volume * group->volume * bus.volume.GetValue() * fromDecibels(mixer.decibels) * mixer.snapshot.GetValue();
      pitch = bus.pitch;
    } else {
      volume *= _playlistVolume * _playlistFade.GetValue();
    }
    alSourcef(voice->_source, AL_GAIN, volume);
    alSourcef(voice->_source, AL_PITCH, pitch);
    const float pan = std::clamp(voice->_pan, -1.f, 1.f);
    alSource3f(voice->_source, AL_POSITION, pan, 0, -std::sqrt(1 - pan * pan));
    ALint state = 0;
    alGetSourcei(voice->_source, AL_SOURCE_STATE, &state);
    if (!voice->IsPlaying()) {
      if (state == AL_PLAYING) alSourcePause(voice->_source);
    } else if (state == AL_INITIAL || state == AL_PAUSED) {
      alSourcePlay(voice->_source);
    }
  }
}

}  // namespace Engine
