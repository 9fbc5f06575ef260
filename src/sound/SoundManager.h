#pragma once
// All effects of the game go through here. What stands in the world is heard from where the camera sees it: to the left
// or right, at half the volume beyond the picture's edge, and not at all from further away. Units, the shop and secret
// skills are heard without anybody asking. While a run stands still its world is hushed, and its sounds end with it.

#include <set>

#include "data/Contracts.h"
#include "data/CoreComponents.h"
#include "data/SceneLinks.h"
#include "ecs/EntityContainers.h"
#include "engine/audio/Audio.h"
#include "sound/SoundSetup.h"

namespace Data::Components::Sound {
struct SoundsContainer {
  ECS(1, 4096)
};
}  // namespace Data::Components::Sound

namespace Managers {

using namespace Data;
using namespace Data::Components;
using Norvec::Entity;
using Norvec::World;

// The hold on one sound. Once that has ended, calls do nothing.
class SoundToken final : public ISoundToken {
 public:
  bool IsPlaying() const { return _voice && _voice->IsPlaying(); }
  bool Loops() const { return _voice && _voice->IsLooping(); }
  float ClipDuration() const { return IsPlaying() ? _voice->GetLength() : 0; }  // seconds
  void Pause() { _voice->Pause(); }
  void Resume() { _voice->Resume(); }
  void Interrupt() override { _voice->Stop(); }
  void FadeTo(float volume, float seconds, std::function<void()> onComplete) override {
    _voice->FadeTo(volume, seconds, std::move(onComplete));
  }

 private:
  friend class SoundManager;
  std::shared_ptr<Engine::Voice> _voice;
};

class SoundManager final : public ISoundManager, public IGameSoundsResolver {
 public:
  SAVED(Never)
  // `root` is the root world, `setup` the start scene's; without one all is as loud as recorded.
  SoundManager(World& root, const ScenoComponents::SoundSetup* setup);

  bool CheckSoundExists(std::string_view group) const { return Engine::Audio::Get().HasGroup(group); }
  std::shared_ptr<ISoundToken> PlayOneShot(const std::string& group, const std::string& variation, float pan,
                                           float volume) override;
  // Plays a sound that comes from the place of the entity, or from a point of the ground. `pan` replaces the direction
  // that follows from the place.
  std::shared_ptr<ISoundToken> PlayOneShot(Entity entity, const std::string& group, const std::string& variation = {},
                                           std::optional<float> pan = std::nullopt);
  std::shared_ptr<ISoundToken> PlayOneShot(glm::vec2 position, const std::string& group,
                                           const std::string& variation = {});
  // Lets the world fall silent behind a screen, or come back.
  void SetLowpassing(bool enabled, float seconds);

  bool HasContainer(UnitClass unitClass) const override;
  void CreateContainer(UnitClass unitClass) override;
  void AddSound(UnitClass unitClass, UnitAnimation animation, const SoundData& sound) override;

 private:
  void Watch(World* game);
  void ApplyMusicVolume(float setting);
  void PlayUnit(Entity unit, UnitAnimation animation);
  std::optional<SoundClip> SoundOf(Entity unit, UnitAnimation animation) const;
  void PlayFlat(const std::string& group) { PlayOneShot(group, {}, 0, 1); }

  const Engine::Ref<const ScenoComponents::SoundSetup> _setup;
  std::vector<std::shared_ptr<SoundToken>> _tokens;  // those that nobody holds any more are handed out again
  std::set<std::string> _missing;                    // groups that were asked for in vain
  World* _game = nullptr;
  // Of each class of units: the container of its sounds, and these themselves by their container.
  std::unique_ptr<Norvec::EntityMap<UnitClass>> _containers;
  std::unique_ptr<Norvec::EntityMultiMap<Payload>> _sounds;
  std::vector<Norvec::Subscription> _heard;  // in the run
  std::vector<Norvec::Subscription> _waits;  // when it stands still
  Norvec::Subscription _music, _effects, _gameWorld, _inputWorld;
};

}  // namespace Managers
