#include "sound/PlaySoundClipSystem.h"

#include "worlds/WorldManager.h"

namespace Systems {

using Managers::SoundToken;
using Managers::WorldManager;

void PlaySoundClipSystem::Init() {
  World* input = WorldManager::GetWorld(Worlds::INPUT);
  if (!input) return;
  _pause = input->Subscribe<Messages::PauseMessage>([this](auto&) { ForEachLoop(&SoundToken::Pause); });
  _resume = input->Subscribe<Messages::ResumeMessage>([this](auto&) { ForEachLoop(&SoundToken::Resume); });
}

void PlaySoundClipSystem::Update(float, Entity clip) {
  const SoundClip sound = clip.Get<SoundClip>();
  Record(clip).Set<Disposing>();
  World* root = WorldManager::GetWorld(Worlds::ROOT);
  auto* sounds = root ? root->TryGet<Managers::SoundManager>() : nullptr;
  if (!sounds) return;
  const auto pan = sound.usePan ? std::nullopt : std::optional(0.f);
  const auto token =
      std::static_pointer_cast<SoundToken>(sounds->PlayOneShot(clip, sound.groupName, sound.variationName, pan));
  if (token && (token->Loops() || sound.interruptMode != SoundClipInterruptMode::None)) Keep(token, clip);
}

void PlaySoundClipSystem::Keep(std::shared_ptr<SoundToken> token, Entity clip) {
  const Entity kept = _world.CreateEntity();
  kept.Set(Owner{clip.Get<CreatedBy>().value});
  kept.Set(clip.Get<SoundClip>().interruptMode);
  if (!token->Loops()) {
    kept.Set(Lifetime{token->ClipDuration() + 0.1f});
    kept.Set<Expiring>();
  }
  if (const auto* fade = clip.TryGet<Ecs::Markable<float, SoundClip>>())
    kept.Set(Ecs::Markable<float, ISoundToken>{fade->value});
  kept.Set<ISoundToken>(std::move(token));
}

void PlaySoundClipSystem::ForEachLoop(void (SoundToken::*act)()) {
  const auto kept = _world.GetEntities().With<ISoundToken>().Without<Disposing>().AsSet();
  for (const Entity entity : kept->GetEntities())
    if (auto& token = static_cast<SoundToken&>(entity.Get<ISoundToken>()); token.Loops()) (token.*act)();
}

}  // namespace Systems
