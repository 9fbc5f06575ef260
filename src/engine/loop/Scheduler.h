#pragma once
// The insides of routines, tasks and tweens: what is due when. The loop calls the steps; nobody else needs this.

#include <functional>
#include <memory>
#include <vector>

#include "engine/loop/Routine.h"

namespace Engine {

namespace Detail {

// Something that goes on over many frames.
struct Running {
  virtual ~Running() = default;
  // Called when it is due; false once it has ended.
  virtual bool Step() = 0;
  // Lets go of what it holds, after its end.
  virtual void Release() {}

  static RoutineHandle Start(std::shared_ptr<Running> running);  // with its first step
  static RoutineHandle Add(std::shared_ptr<Running> running);
  static std::coroutine_handle<Routine::promise_type> FrameOf(const Routine& routine) { return routine._frame; }
  static std::shared_ptr<Running> Of(const RoutineHandle& handle) { return handle._running.lock(); }

  void WaitFor(Wait what);
  void Run();  // one step, if it is due
  void End();
  bool HasLostItsOwner() const { return owner.GetSerial() != 0 && !owner; }
  void SetPaused(bool paused);
  float DeltaTime() const;

  Segment segment = Segment::Frame;
  Ref<Mortal> owner;
  bool isPaused = false;
  bool hasEnded = false;
  bool isDetached = false;  // another one steps it
  bool waitsForEndOfFrame = false;
  std::vector<RoutineHandle> children;

 private:
  double Time() const;
  uint64_t Steps() const;

  bool _isStepping = false;
  uint64_t _waitingSince = 0;  // the frame or fixed step
  double _until = 0;
  double _pausedAt = 0;
  std::function<bool()> _condition;
};

}  // namespace Detail

namespace Scheduler {

void stepFrame();  // frame and real-time segments
void stepFixed();
void stepEndOfFrame();
void dropOwnerless();  // before the memory of destroyed owners goes
void clear();

}  // namespace Scheduler
}  // namespace Engine
