#pragma once
// Routines: code that goes on over many frames and waits in between.
//
//   Routine Blink(Ref<Image> image) {          // parameters by value: the routine outlives the call
//     while (true) {
//       image->SetEnabled(!image->IsEnabled());
//       co_await Wait::seconds(0.5f);
//     }
//   }
//   _blink.Restart(this, [this] { return Blink(_image); }, Segment::RealTime);
//
// A routine belongs to a component or object and ends with it, without another step. Its first step runs inside the
// call that starts it; those due in the same frame run in the order in which they were started.

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "engine/scene/Ref.h"

namespace Engine {

class SceneObject;

// When a routine steps, and which clock it goes by.
enum class Segment : uint8_t {
  Frame,      // scaled time
  RealTime,   // unscaled time, also while the game stands still
  FixedStep,  // stops with the game
};

namespace Detail {
struct Running;
}

// What a routine or task waits for. Tasks always go by real time.
class Wait {
 public:
  static Wait frame() { return Wait(); }  // or one fixed step
  static Wait seconds(float seconds) { return Wait(seconds); }
  // Asked once a step, from the next one on. GCC 12 destroys a lambda that is written inside a co_await twice; one that
  // captures more than pointers and numbers needs a name first.
  template <class Condition>
  static Wait until(Condition&& condition) {
    static_assert(std::is_lvalue_reference_v<Condition> || std::is_trivially_destructible_v<Condition>,
                  "give the condition a name before you wait for it");
    Wait wait;
    wait._condition = condition;
    return wait;
  }
  // When all sizes and places of this frame are settled, just before it is drawn.
  static Wait endOfFrame() {
    Wait wait;
    wait._endOfFrame = true;
    return wait;
  }

 private:
  friend struct Detail::Running;
  explicit Wait(float seconds = 0) : _seconds(seconds) {}
  float _seconds;
  bool _endOfFrame = false;
  std::function<bool()> _condition;
};

class RoutineHandle;

class Routine {
 public:
  struct promise_type;
  using Function = std::function<Routine()>;

  Routine(Routine&& other) noexcept : _frame(std::exchange(other._frame, nullptr)) {}
  Routine& operator=(Routine&&) = delete;
  ~Routine() {
    if (_frame) _frame.destroy();
  }

  // Start a routine that ends with its owner; without an owner it runs until its end. The function itself is kept as
  // long as the routine runs, so a lambda may capture.
  static RoutineHandle Start(Ref<Mortal> owner, Function routine, Segment segment = Segment::Frame);
  static RoutineHandle CallAfter(Ref<Mortal> owner, float seconds, std::function<void()> call,
                                 Segment segment = Segment::Frame);
  static RoutineHandle CallEvery(Ref<Mortal> owner, float seconds, std::function<void()> call,
                                 Segment segment = Segment::Frame);

  // Ends all routines of an object and of its components.
  static void StopAll(const SceneObject& object);
  // The time since the last step, on the clock of the routine that is running just now.
  static float DeltaTime();

 private:
  friend struct Detail::Running;
  explicit Routine(std::coroutine_handle<promise_type> frame) : _frame(frame) {}
  std::coroutine_handle<promise_type> _frame;
};

// The hold on a running routine. It may be dropped, the routine goes on; copies mean the same one.
class RoutineHandle {
 public:
  bool IsRunning() const;  // also while paused
  bool IsPaused() const;
  void Stop();
  void Pause();
  void Resume();
  // Ends the other one when this one ends, however that happens.
  void Link(const RoutineHandle& child);

  // One at a time: leave the running one alone, or stop it first.
  void StartUnlessRunning(Ref<Mortal> owner, Routine::Function routine, Segment segment = Segment::Frame) {
    if (!IsRunning()) *this = Routine::Start(owner, std::move(routine), segment);
  }
  void Restart(Ref<Mortal> owner, Routine::Function routine, Segment segment = Segment::Frame) {
    Stop();
    *this = Routine::Start(owner, std::move(routine), segment);
  }

 private:
  friend struct Detail::Running;
  std::weak_ptr<Detail::Running> _running;
};

// Inside a routine: `co_await Wait::…`, another Routine (runs as part of this one), or a handle (until that one ends).
struct Routine::promise_type {
  Detail::Running* running = nullptr;
  std::coroutine_handle<promise_type> caller;  // that runs this one as a part of itself
  std::exception_ptr error;

  Routine get_return_object() { return Routine(std::coroutine_handle<promise_type>::from_promise(*this)); }
  std::suspend_always initial_suspend() noexcept { return {}; }
  void return_void() {}
  void unhandled_exception() { error = std::current_exception(); }

  struct ToCaller {
    bool await_ready() noexcept { return false; }
    std::coroutine_handle<> await_suspend(std::coroutine_handle<promise_type> ended) noexcept;
    void await_resume() noexcept {}
  };
  ToCaller final_suspend() noexcept { return {}; }

  struct Part {
    Routine routine;
    bool await_ready() { return false; }
    std::coroutine_handle<> await_suspend(std::coroutine_handle<promise_type> caller);
    void await_resume() {
      if (const auto error = routine._frame.promise().error) std::rethrow_exception(error);
    }
  };

  std::suspend_always await_transform(Wait wait);
  std::suspend_always await_transform(RoutineHandle other) {
    const auto hasEnded = [other] { return !other.IsRunning(); };
    return await_transform(Wait::until(hasEnded));
  }
  Part await_transform(Routine routine) { return {std::move(routine)}; }
};

}  // namespace Engine
