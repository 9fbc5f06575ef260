#pragma once
// Puts the frame together and shows it: what the cameras see, and over it what others draw. Everything goes into a
// picture of the window's size, which is shown in the window and can be saved, also where there is no display.

#include <filesystem>

#include "engine/device/Window.h"
#include "engine/draw/Painter.h"
#include "engine/draw/RenderTexture.h"

namespace Engine {

class Display {
 public:
  Display(Loop& loop, Window& window);

  // Drawn last, in the screen's pixels from the lower left. The first listener is drawn first.
  static Event<Painter&> Overlay;

  // The last frame as it was shown.
  std::shared_ptr<Texture> TakePicture() const { return _picture.Read(); }
  int GetDrawCalls() const { return _drawCalls; }  // in the last frame

 private:
  void Draw();

  Window& _window;
  Painter _painter;
  RenderTexture _picture;
  int _drawCalls = 0;
  Subscription _drawing;
};

}  // namespace Engine
