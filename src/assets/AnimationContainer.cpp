#include "assets/AnimationContainer.h"

#include "engine/loop/Clock.h"

namespace DataAccess::AssetContainers {

AnimationContainer::AnimationContainer(std::shared_ptr<const Engine::SpriteSheet> sheet, AnimationContainer* backup)
    : _sheet(std::move(sheet)), _backup(backup) {
  if (!_sheet) return;
  for (const Engine::SpriteClip& clip : _sheet->clips) _clips.emplace(clip.name, &clip);
}

const Engine::SpriteClip* AnimationContainer::FindOwn(const std::string& key, int variation) const {
  const auto numbered = _clips.find(fmt::format("{}-{}", key, variation));
  if (numbered != _clips.end()) return numbered->second;
  const auto single = variation == 0 ? _clips.find(key) : _clips.end();
  return single == _clips.end() ? nullptr : single->second;
}

AnimationContainer::Clips AnimationContainer::Find(const std::string& key) const {
  Clips variations;
  while (const Engine::SpriteClip* clip = FindOwn(key, static_cast<int>(variations.size()))) variations.push_back(clip);
  return variations.empty() && _backup ? _backup->Find(key) : variations;
}

std::shared_ptr<const AnimationContainer::Baked> AnimationContainer::Bake(const std::string& key,
                                                                          std::span<const std::string> parts) const {
  if (const auto known = _map.find(key); known != _map.end()) return known->second;
  const auto isOwn = [this](const std::string& part) { return FindOwn(part, 0) != nullptr; };
  if (_backup && std::none_of(parts.begin(), parts.end(), isOwn)) return _backup->Bake(key, parts);

  std::vector<Clips> found;
  for (const std::string& part : parts) {
    found.push_back(Find(part));
    if (found.back().empty()) return _map.emplace(key, nullptr).first->second;  // asked for with every shot
  }
  auto baked = std::make_shared<Baked>();
  for (size_t i = 0; i < found[0].size(); ++i) {
    Clips clips;
    for (const Clips& part : found) clips.push_back(part[std::min(i, part.size() - 1)]);
    AddVariation(*baked, key, clips);
  }
  return _map.emplace(key, std::move(baked)).first->second;
}

void AnimationContainer::AddVariation(Baked& baked, const std::string& key, const Clips& clips) {
  auto& frames = baked.frames.emplace_back();
  auto& events = baked.events.emplace_back();
  SimpleAnimation animation;
  animation.key = Data::animationKey(key);
  animation.loop = clips[0]->loop;
  for (size_t i = 0; i < clips.size(); ++i) {
    if (!animation.loop)
      for (const Engine::SpriteClip::Event& event : clips[i]->events)
        events.push_back({event.name, animation.length + event.time});
    const float begin = animation.length;
    animation.length += clips[i]->GetLength();
    events.push_back({fmt::format("{}-{}", key, i), animation.length});
    for (float time = static_cast<float>(frames.size()) * Engine::Clock::fixedStep; time < animation.length;
         time = static_cast<float>(frames.size()) * Engine::Clock::fixedStep)
      frames.push_back(clips[i]->At(time - begin));
  }
  const auto count = static_cast<size_t>(animation.length / Engine::Clock::fixedStep) + 1;
  frames.resize(count, frames.back());
  std::stable_sort(events.begin(), events.end(), [](const auto& a, const auto& b) { return a.time < b.time; });
  animation.sprites = frames;
  animation.events = events;
  baked.variations.push_back(animation);
}

const SimpleAnimation* AnimationContainer::TryGetValue(const std::string& key) const {
  const auto baked = Bake(key, {&key, 1});
  return baked ? &baked->variations[0] : nullptr;
}

std::vector<std::string> AnimationContainer::GetKeys() const {
  std::vector<std::string> keys;
  if (_sheet)
    for (const Engine::SpriteClip& clip : _sheet->clips) keys.push_back(clip.name);
  return keys;
}

int AnimationContainer::GetVariationsCount(const std::string& key) const {
  return static_cast<int>(GetVariations(key).size());
}

std::span<const SimpleAnimation> AnimationContainer::GetVariations(const std::string& key) const {
  const auto baked = Bake(key, {&key, 1});
  return baked ? std::span(baked->variations) : std::span<const SimpleAnimation>();
}

const SimpleAnimation* AnimationContainer::TryGetSequence(const std::string& key,
                                                          const std::vector<std::string>& parts) {
  const auto baked = Bake(key, parts);
  return baked ? &baked->variations[0] : nullptr;
}

}  // namespace DataAccess::AssetContainers
