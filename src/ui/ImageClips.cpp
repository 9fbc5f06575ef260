#include "ui/ImageClips.h"

#include "assets/ContainerManager.h"
#include "core/ImageExtensions.h"
#include "engine/loop/Clock.h"
#include "engine/scene/Needs.h"
#include "views/SpriteAnimation.h"

namespace UI {

using DataAccess::AssetContainers::ContainerManager;

static const Engine::Needs::Of<ImageClips> needsOfImageClips([](const Engine::Needs& needs) {
  needs.Beside<Engine::Image>();
});

void ImageClips::Awake() {
  _image = &GetComponent<Engine::Image>();
  if (!_frames) Stop();
}

void ImageClips::Play(const std::string& clip, const std::string& next, float delay) {
  Begin(clip);
  _next = next;
  _time = -delay;
  ShowFrame();
}

void ImageClips::Begin(const std::string& clip) {
  _clip = clip;
  _next.clear();
  if (!_clips && !clip.empty()) _clips = &ContainerManager::EffectsTransitions().GetContainer(_sheet);
  _frames = clip.empty() ? nullptr : _clips->TryGetValue(clip);
  _time = 0;
  _told = 0;
  SetEnabled(_frames);
  if (!_image) _image = &GetComponent<Engine::Image>();
  _image->SetEnabled(false);  // until its first frame is due
}

void ImageClips::Update() {
  const Data::SimpleAnimation& playing = *_frames;
  _time += Engine::Clock::unscaledDeltaTime();
  ShowFrame();
  if (_time < 0 || playing.loop) return;

  while (_told < playing.events.size() && _time >= playing.events[_told].time) {
    const std::string clip = _clip;
    Happened(playing.events[_told++].key);
    if (!IsAlive() || _frames != &playing || _clip != clip || _told == 0) return;  // a listener changed it
  }
  if (_time < playing.length) return;
  Begin(std::string(_next));
  ShowFrame();
}

void ImageClips::ShowFrame() {
  if (!_frames || _time < 0) return;
  const float time = _frames->loop ? std::fmod(_time, _frames->length) : _time;
  const Engine::Sprite& sprite = Systems::Animation::frameAt(*_frames, time);
  _image->SetSprite(&sprite);
  if (_usesPivots) Core::ImageExtensions::ApplyPivots(*_image, sprite);
  _image->SetEnabled(true);
}

}  // namespace UI
