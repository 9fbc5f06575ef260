#pragma once
// The clips of one sprite sheet as the simulation plays them: a sprite for every fixed step, and the timed events. A
// clip is baked when it is first asked for. Clips named "hit-0", "hit-1" … are variations of "hit"; a single one needs
// no number. A sheet that lacks a clip borrows it from its backup.

#include <deque>

#include "data/Visuals.h"
#include "engine/draw/Sprite.h"

namespace DataAccess::AssetContainers {

using Data::SimpleAnimation;

class AnimationContainer final : public Data::IAnimationContainer {
 public:
  // Without a sheet it has only what the backup has.
  explicit AnimationContainer(std::shared_ptr<const Engine::SpriteSheet> sheet, AnimationContainer* backup = nullptr);

  bool IsEmpty() const { return !_sheet; }  // then all it has is borrowed

  const SimpleAnimation* TryGetValue(const std::string& key) const override;
  std::vector<std::string> GetKeys() const override;
  int GetVariationsCount(const std::string& key) const override;
  std::span<const SimpleAnimation> GetVariations(const std::string& key) const override;
  // Each part ends with an event: "attack+recovery-0", "attack+recovery-1".
  const SimpleAnimation* TryGetSequence(const std::string& key, const std::vector<std::string>& parts) override;

 private:
  using Clips = std::vector<const Engine::SpriteClip*>;

  struct Baked {
    std::deque<std::vector<const Engine::Sprite*>> frames;
    std::deque<std::vector<SimpleAnimation::Event>> events;
    std::vector<SimpleAnimation> variations;
  };

  const Engine::SpriteClip* FindOwn(const std::string& key, int variation) const;
  // The clip with its variations, all from the same sheet.
  Clips Find(const std::string& key) const;
  // Null when a part is missing.
  std::shared_ptr<const Baked> Bake(const std::string& key, std::span<const std::string> parts) const;
  static void AddVariation(Baked& baked, const std::string& key, const Clips& clips);

  std::shared_ptr<const Engine::SpriteSheet> _sheet;
  AnimationContainer* _backup;
  std::unordered_map<std::string, const Engine::SpriteClip*> _clips;
  mutable std::unordered_map<std::string, std::shared_ptr<const Baked>> _map;
};

}  // namespace DataAccess::AssetContainers
