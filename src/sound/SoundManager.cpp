#include "sound/SoundManager.h"

#include "data/EntityExtensions.h"
#include "data/Interactions.h"
#include "data/Messages.h"
#include "data/Persistence.h"
#include "database/Tables.h"
#include "engine/Log.h"
#include "engine/draw/Camera.h"
#include "worlds/WorldManager.h"

namespace Managers {

using namespace Data::Messages;
using Engine::Audio;

namespace {

constexpr float BUS_FADE = 0.25f, PAUSE_FADE = 0.2f, END_FADE = 0.6f;  // seconds
// How far beyond the picture's edges, in pictures, sounds are heard in full and by half.
constexpr float FULL_MARGIN = 0.05f, HALF_MARGIN = 0.5f;

glm::vec2 inPicture(glm::vec2 position) {
  const Engine::Camera* camera = Engine::Camera::GetMain();
  return camera ? glm::vec2(camera->WorldToViewport(toWorld(position))) : glm::vec2(0.5f);
}

bool isWithin(glm::vec2 point, float margin) {
  return glm::all(glm::greaterThanEqual(point, glm::vec2(-margin))) &&
         glm::all(glm::lessThanEqual(point, glm::vec2(1 + margin)));
}

float panOf(glm::vec2 position) { return std::clamp(inPicture(position).x, 0.f, 1.f) * 2 - 1; }

float volumeOf(glm::vec2 position) {
  const glm::vec2 point = inPicture(position);
  return isWithin(point, FULL_MARGIN) ? 1 : isWithin(point, HALF_MARGIN) ? 0.5f : 0;
}

// What is known of an entity already saves looking for its place in the picture.
float volumeOf(Entity entity) {
  if (!entity.IsAlive()) return 1;
  const auto* position = entity.TryGet<Position>();
  const auto isNear = [&](float margin) { return !position || isWithin(inPicture(position->value), margin); };
  if (entity.Has<RvoDisabled>()) return 0;
  if (entity.Has<Marker<RvoDisabled>>()) {
    if (entity.Has<OutOfView>()) return 0.5f;
    return entity.Has<Marker<OutOfView>>() || isNear(FULL_MARGIN) ? 1 : 0.5f;
  }
  if (entity.Has<Marker<OutOfView>>()) return !entity.Has<OutOfView>() ? 1 : isNear(HALF_MARGIN) ? 0.5f : 0;
  return position ? volumeOf(position->value) : 1;
}

// From a volume, 0 to 2, to decibels.
float toDecibels(float volume) { return volume < 1 ? 80 * volume - 80 : 20 * (volume - 1); }

}  // namespace

SoundManager::SoundManager(World& root, const ScenoComponents::SoundSetup* setup) : _setup(setup) {
  if (_setup)
    for (const auto& [bus, curve] : _setup->BusVolumes)
      if (!Audio::Get().HasBus(bus)) Engine::Log::warning("Soundmix hasn't any bus named [{}].", bus);
  const auto& settings = root.Get<Settings>();
  _music = root.Subscribe<ChangeMusicVolumeMessage>([this](const auto& message) { ApplyMusicVolume(message.volume); });
  ApplyMusicVolume(settings.MusicVolume);
  _effects =
      root.Subscribe<ChangeSFXVolumeMessage>([](const auto& message) { Audio::Get().SetVolume(message.volume); });
  Audio::Get().SetVolume(settings.SFXVolume);
  _gameWorld = WorldManager::SubscribeWorld(Worlds::GAME, [this](World* game) { Watch(game); });
  _inputWorld = WorldManager::SubscribeWorld(Worlds::INPUT, [this](World* input) {
    _waits.clear();
    if (!input) return;
    _waits.push_back(input->Subscribe<PauseMessage>([this](auto&) { SetLowpassing(true, PAUSE_FADE); }));
    _waits.push_back(input->Subscribe<ResumeMessage>([this](auto&) { SetLowpassing(false, PAUSE_FADE); }));
  });
}

void SoundManager::ApplyMusicVolume(float setting) {
  if (!_setup) return;
  const auto at = [&](const Engine::Curve& curve, float most) { return std::clamp(curve.At(setting), 0.f, most); };
  const float all = at(_setup->AllBusesSoundsVolume, 1);
  for (const std::string& bus : Audio::Get().GetBuses()) {
    const auto own = _setup->BusVolumes.find(bus);
    Audio::Get().FadeBus(bus, own == _setup->BusVolumes.end() ? all : all * at(own->second, 1), BUS_FADE);
  }
  for (const auto& [mixer, curve] : _setup->MixerVolumes)
    Audio::Get().SetParameter(mixer + "_volume", toDecibels(all * at(curve, 2)));
}

std::shared_ptr<ISoundToken> SoundManager::PlayOneShot(const std::string& group, const std::string& variation,
                                                       float pan, float volume) {
  if (!Audio::IsOpen()) return nullptr;  // scenes go after it
  if (group == "[None]") return nullptr;
  if (!CheckSoundExists(group) && _missing.insert(group).second)
    Engine::Log::error("Audio.json has no group \"{}\"", group);
  if (volume <= 0) return nullptr;
  auto voice = Audio::Get().Play(group, volume, variation);
  if (!voice) return nullptr;
  voice->SetPan(pan);
  auto free = std::ranges::find_if(_tokens, [](const auto& token) { return token.use_count() == 1; });
  if (free == _tokens.end()) free = _tokens.insert(free, std::make_shared<SoundToken>());
  (*free)->_voice = std::move(voice);
  return *free;
}

std::shared_ptr<ISoundToken> SoundManager::PlayOneShot(Entity entity, const std::string& group,
                                                       const std::string& variation, std::optional<float> pan) {
  const auto* position = entity.IsAlive() ? entity.TryGet<Position>() : nullptr;
  return PlayOneShot(group, variation, pan ? *pan : position ? panOf(position->value) : 0, volumeOf(entity));
}

std::shared_ptr<ISoundToken> SoundManager::PlayOneShot(glm::vec2 position, const std::string& group,
                                                       const std::string& variation) {
  return PlayOneShot(group, variation, panOf(position), volumeOf(position));
}

void SoundManager::SetLowpassing(bool enabled, float seconds) {
  if (Audio::IsOpen()) Audio::Get().GoToSnapshot(enabled ? "GlobalSilence" : "Default", seconds);
}

void SoundManager::Watch(World* game) {
  if (_game && Audio::IsOpen()) Audio::Get().StopMixer("World", END_FADE);
  _heard.clear();
  _containers.reset();
  _sounds.reset();
  _game = game;
  if (!game) return;
  _containers = game->GetEntities().With<PayloadContainer, SoundsContainer, Disabled>().AsMap<UnitClass>();
  _sounds = game->GetEntities().With<UnitAnimation, SoundClip, Disabled>().Without<Disposing>().AsMultiMap<Payload>();

  const auto on = [&]<class M>(void (*act)(SoundManager&, const M&)) {
    _heard.push_back(game->Subscribe<M>([this, act](const M& message) { act(*this, message); }));
  };
  on(+[](SoundManager& sounds, const AttackStartedMessage& attack) {
    sounds.PlayUnit(attack.source, attack.animation);
  });
  on(+[](SoundManager& sounds, const HealthChangedMessage& change) {
    if (change.damage > 0) sounds.PlayUnit(change.entity, UnitAnimation::TakeDamage);
  });
  on(+[](SoundManager& sounds, const DiedMessage& death) { sounds.PlayUnit(death.entity, UnitAnimation::Death); });
  on(+[](SoundManager& sounds, const NewLevelMessage&) { sounds.PlayFlat("level-up"); });
  on(+[](SoundManager& sounds, const ItemBoughtMessage& item) {
    sounds.PlayFlat(item.level < 2 ? "shop_buy" : item.level == 2 ? "shop_buy_lvl_2" : "shop_buy_lvl_3");
  });
  on(+[](SoundManager& sounds, const ItemSoldMessage&) { sounds.PlayFlat("shop_sell"); });
  on(+[](SoundManager& sounds, const RerollShopMessage&) { sounds.PlayFlat("reroll"); });
  on(+[](SoundManager& sounds, const SecretSkillAddedMessage& skill) {
    sounds.PlayFlat(skill.level < 2 ? "secret_skill" : "secret_skill_upgrade");
  });
}

bool SoundManager::HasContainer(UnitClass unitClass) const {
  Entity container;
  return _containers && _containers->TryGetEntity(unitClass, container);
}

void SoundManager::CreateContainer(UnitClass unitClass) {
  const Entity container = _game->CreateEntity();
  container.Set<WaitingInteraction>();  // also for the player's, who comes before anybody hears the message
  _game->Publish(WaitingMessage{{}, container, InteractionStep::Finished});
  container.Set<SoundsContainer>();
  container.Set(PayloadContainer{container});
  container.Set(unitClass);
  container.Set<Disabled>();
}

void SoundManager::AddSound(UnitClass unitClass, UnitAnimation animation, const SoundData& sound) {
  Entity container;
  if (!_containers || !_containers->TryGetEntity(unitClass, container)) return;
  const Entity clip = _game->CreateEntity();
  clip.Set<Disabled>();
  clip.Set(Payload{container});
  clip.Set(animation);
  clip.Set(SoundClip{sound.groupName, sound.variationName, sound.usePan, SoundClipInterruptMode::None});
}

void SoundManager::PlayUnit(Entity unit, UnitAnimation animation) {
  if (unit.Has<RvoDisabled>()) return;
  const std::optional<SoundClip> sound = SoundOf(unit, animation);
  if (!sound) return;
  const Entity clip = _game->CreateEntity();
  if (const auto* position = unit.TryGet<Position>()) clip.Set(Position(*position));
  clip.Set(*sound);
}

std::optional<SoundClip> SoundManager::SoundOf(Entity unit, UnitAnimation animation) const {
  const auto* row = unit.Has<RowId>() ? Database::Unit::GetEntity(unit.Get<RowId>()) : nullptr;
  if (row && row->HasOwnVoice()) {
    if (const auto sounds = row->sounds())
      for (const Database::sounds* sound : *sounds)
        if (sound->animation() == animation)
          return SoundClip{sound->groupName().value_or(""), sound->variationName().value_or(""), sound->usePan(),
                           SoundClipInterruptMode::None};
    return {};
  }
  Entity container;
  const auto* unitClass = unit.TryGet<UnitClass>();
  if (!unitClass || !_containers->TryGetEntity(*unitClass, container)) return {};
  for (const Entity sound : (*_sounds)[Payload{container}])
    if (sound.Get<UnitAnimation>() == animation) return sound.Get<SoundClip>();
  return {};
}

}  // namespace Managers
