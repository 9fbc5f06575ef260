#pragma once
// The frame. There is one loop while the program runs; devices, worlds and drawing hang themselves in at their places:
//
//   _subscription = loop.Devices.Subscribe([this] { PollWindow(); });
//
// A frame goes through the places in the order in which they stand here. Within one, subscribers are called in the
// order in which they came. Ending the loop destroys all scenes.

#include "engine/Event.h"

namespace Engine {

class Loop {
 public:
  enum class Pace { Play, Driven };

  explicit Loop(Pace pace = Pace::Play);
  ~Loop();
  Loop(const Loop&) = delete;
  Loop& operator=(const Loop&) = delete;

  static Loop& Get();
  static bool IsRunning();

  Event<> Devices;     // window, input and their callbacks
  Event<> FixedStep;   // each due step of 0.02 s, after the components' FixedUpdate
  Event<> Update;      // after the components' Update, before routines and tasks
  Event<> LateUpdate;  // after the components' LateUpdate
  Event<> Layout;
  Event<> Drawing;
  Event<> FrameEnd;  // the picture is shown; destroyed objects are freed after this

  // One frame that follows the last one after that many seconds of real time.
  void Step(double seconds);
  // One frame: the time since the last one in play, 1/60 s in driven runs.
  void Step();
  // Frames until `Quit`, in play no more a second than the target allows, and only a few without the focus.
  void Run();
  void Quit() { _quitting = true; }
  bool IsQuitting() const { return _quitting; }

  bool IsDriven() const { return _pace == Pace::Driven; }
  void SetTargetFrameRate(int framesPerSecond) { _targetFrameRate = framesPerSecond; }  // 0: as many as there are
  // What the display shows at most; 0 when frames don't wait for it.
  void SetDisplayRate(double framesPerSecond) { _displayRate = framesPerSecond; }

  // Tells all components.
  void SetFocused(bool focused);
  bool IsFocused() const { return _focused; }

 private:
  const Pace _pace;
  bool _quitting = false;
  bool _focused = true;
  int _targetFrameRate = 0;
  double _displayRate = 0;
};

}  // namespace Engine
