#pragma once
// Plays clips of a sheet in content/Effects on the image of its object, on real time: flashes, glows, a box that opens.
// Between clips the image isn't seen.
//
//   "Image": { "raycastTarget": false }, "ImageClips": { "_sheet": "UI/ShopBlink" }
//
// Frames fill the image's rectangle, or with `_usesPivots` hang there in their own size, as they do in the world.

#include "data/Visuals.h"
#include "engine/canvas/Image.h"

namespace UI {

class ImageClips : public Engine::Component {
 public:
  // The events of clips, and "run-0" at the end of "run".
  Engine::Event<const std::string&> Happened;

  // From its beginning, in so many seconds. Another clip may follow it.
  void Play(const std::string& clip, const std::string& next = {}, float delay = 0);
  void Stop() { Begin({}); }
  void SetClips(const Data::IAnimationContainer& clips) { _clips = &clips; }  // of a unit, in place of the sheet's
  bool IsPlaying(std::string_view clip) const { return _clip == clip; }
  void SetNext(const std::string& clip) { _next = clip; }  // after the one that is playing; none: nothing follows

  void Awake() override;
  void Update() override;

 private:
  void Begin(const std::string& clip);
  void ShowFrame();

  std::string _sheet;
  bool _usesPivots = false;

  const Data::IAnimationContainer* _clips = nullptr;
  std::string _clip, _next;
  const Data::SimpleAnimation* _frames = nullptr;
  float _time = 0;   // below 0: it waits
  size_t _told = 0;  // of its events
  Engine::Ref<Engine::Image> _image;

  EDITOR(ImageClips, Component, _sheet, _usesPivots)
};

}  // namespace UI
