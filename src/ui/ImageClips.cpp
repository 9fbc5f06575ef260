#include "ui/ImageClips.h"

#include "assets/ContainerManager.h"
#include "engine/loop/Clock.h"

namespace UI {

using DataAccess::AssetContainers::ContainerManager;

void ImageClips::Awake() {
  _image = GetComponent<Engine::Image>();
  if (!_frames) Stop();
}

void ImageClips::Play(const std::string& clip, const std::string& next, float delay) {
  Begin(clip);
  _next = next;
  _time = -delay;
  if (delay > 0) _image->SetEnabled(false);
}

void ImageClips::Begin(const std::string& clip) {
  _clip = clip;
  _next.clear();
  _frames = clip.empty() ? nullptr : ContainerManager::EffectsTransitions().GetContainer(_sheet).TryGetValue(clip);
  _time = 0;
  _told = 0;
  SetEnabled(_frames);
  if (!_image) _image = GetComponent<Engine::Image>();
  _image->SetEnabled(_frames);
  if (_frames) _image->SetSprite(_frames->sprites.front());
}

void ImageClips::Update() {
  const Data::SimpleAnimation& playing = *_frames;
  _time += Engine::Clock::unscaledDeltaTime();
  if (_time < 0) return;
  const auto frame = static_cast<size_t>(std::fmod(_time, playing.length) / Engine::Clock::fixedStep);
  _image->SetSprite(playing.sprites[std::min(frame, playing.sprites.size() - 1)]);
  _image->SetEnabled(true);
  if (playing.loop) return;

  while (_told < playing.events.size() && _time >= playing.events[_told].time) {
    const std::string clip = _clip;
    Happened(playing.events[_told++].key);
    if (!IsAlive() || _frames != &playing || _clip != clip || _told == 0) return;  // a listener changed it
  }
  if (_time >= playing.length) Begin(std::string(_next));
}

}  // namespace UI
