/*
 * Makes a fixed set of animated pieces in a small world of its own and moves them with tweens.
 * Setup has to run before PlayAnimation, which puts one flight per piece into a single sequence.
 * Once that completes, Finish brings the pieces back to their origin and hides the container.
 * Update runs the clips only while the sequence is active.
 */
#include "views/marks/Confetti.h"

#include "assets/ContainerManager.h"
#include "data/EntityExtensions.h"
#include "engine/Random.h"
#include "engine/loop/Clock.h"
#include "views/SpriteAnimation.h"

namespace ScenoComponents {

using Engine::Ease;
using Engine::Tween;

void ConfettiGenerator::Setup() {
  if (_clips) return;
  _localWorld.Set<Norvec::RecordManager>(std::make_shared<Norvec::RecordManager>());
  _clips = Norvec::Make<Systems::Animation::HUDAnimationSystem>(_localWorld);
  const auto& clips = DataAccess::AssetContainers::ContainerManager::EffectsTransitions().GetContainer("UI/Confetti");
  const std::vector<std::string> names = clips.GetKeys();
  for (int i = 0; i < _confettiAmount && !names.empty(); ++i) {
    Engine::SceneObject& object = Instantiate(*_confettiTemplate, _confettiContainer.Get());
    Engine::Image& piece = object.GetComponent<Engine::Image>();
    const Data::Entity entity = _localWorld.CreateEntity();
    Data::WrapUIAnimator(entity, piece, false);
    // Names are dealt out in turn: with three of them, piece 3 gets the first again.
    Data::SimpleAnimation clip = clips.Get(names[static_cast<size_t>(i) % names.size()]);
    clip.time = Engine::Random::value();  // not all in step
    entity.Set(clip);
    _confetti.push_back(&piece);
  }
  _confettiContainer->SetActive(false);
}

void ConfettiGenerator::PlayAnimation() {
  // Has to come before the container is shown, because completing an old flight leads to Finish,
  // which hides it.
  SkipAnimation();
  _confettiContainer->SetActive(true);
  _flight = Tween::Sequence(this).SetUnscaled();
  const float spread = _fillHeight * GetComponent<Engine::Rect>().GetSize().y;
  for (size_t i = 0; i < _confetti.size(); ++i) {
    // With the defaults and a height of 400, piece 20 of 40 starts after 0.4 seconds with a depth
    // of 100.
    const auto place = static_cast<float>(i);
    _flight.Insert(_delay + _spawnRate * place,
                   Fly(_confetti[i], spread * place / static_cast<float>(_confetti.size())));
  }
  _flight.OnComplete([this] { Finish(); });
}

// Up to `depth` below the upper edge, and down by the whole height.
Tween ConfettiGenerator::Fly(const Engine::Ref<Engine::Image>& piece, float depth) {
  const glm::vec2 size = GetComponent<Engine::Rect>().GetSize();
  // At that depth it rises to 300 and falls to -100, so each piece falls the full height.
  const glm::vec2 top((Engine::Random::value() - 0.5f) * size.x, size.y - depth), bottom(top.x, -depth);
  const float falling = glm::mix(_fallingMinTime, _fallingMaxTime, Engine::Random::value());
  // Holds the piece by value, since the tweens run on after this call.
  const auto move = [piece](glm::vec2 to) { piece->GetRect().SetAnchoredPosition(to); };
  return Tween::Sequence(this)
      .Append(Tween::Value<glm::vec2>(this, {0, 0}, top, _fireTime, move).SetEase(Ease::OutExpo))
      .Append(Tween::Value<glm::vec2>(this, top, bottom, falling, move).SetEase(Ease::InSine));
}

void ConfettiGenerator::SkipAnimation() {
  if (_flight.IsActive()) _flight.Complete();
}

void ConfettiGenerator::Finish() {
  for (const auto& piece : _confetti) piece->GetRect().SetAnchoredPosition({0, 0});
  _confettiContainer->SetActive(false);
}

void ConfettiGenerator::Update() {
  if (_flight.IsActive()) _clips->Run(Engine::Clock::unscaledDeltaTime());
}

}  // namespace ScenoComponents
