#pragma once
// Tasks: work that others wait for. A task starts at once, waits without holding up the frame, and goes on on the main
// loop. Its handle can be kept, asked, and awaited by several.
//
//   Task<Picture> Fetch(std::string address) {   // parameters by value
//     co_await toBackground();
//     Picture picture = decode(readFile(address));
//     co_await toMain();
//     co_return picture;
//   }
//
// A task that is a method of a component (or of any Mortal) ends with it; whoever awaits it then gets a TaskEnded.
// Errors that nobody awaits are logged.

#include <coroutine>
#include <exception>
#include <memory>
#include <optional>
#include <vector>

#include "engine/Errors.h"
#include "engine/loop/Routine.h"
#include "engine/scene/Ref.h"

namespace Engine {

struct TaskEnded : Error {
  using Error::Error;
};

// Inside a task: go on on a background thread, where the scene is out of bounds, and come back.
struct toBackground {};
struct toMain {};

namespace Detail {

class TaskFrame;

// What a task leaves to those who wait for it.
struct TaskState {
  TaskState() = default;
  TaskState(const TaskState&) = delete;
  ~TaskState();
  void Finish();

  bool isDone = false;
  bool isObserved = false;  // somebody has seen the error
  std::exception_ptr error;
  std::vector<TaskFrame*> waiting;
};

template <class T>
struct TaskResult : TaskState {
  std::optional<T> value;
};
template <>
struct TaskResult<void> : TaskState {};

// The common part of all promises: who it belongs to, and how it goes on.
class TaskFrame {
 public:
  TaskFrame();
  TaskFrame(const TaskFrame&) = delete;
  ~TaskFrame();

  std::suspend_never initial_suspend() noexcept { return {}; }
  void unhandled_exception() { _state->error = std::current_exception(); }

  // Resumes the coroutine, or ends it where it waits because its owner has gone.
  void GoOn();
  void Cancel();
  bool HasLostItsOwner() const { return _owner.GetSerial() != 0 && !_owner; }
  void RequireMain() const;  // raises an error on a background thread

  struct Pause {  // until the scheduler says so
    TaskFrame& frame;
    RoutineHandle handle;
    bool await_ready() const noexcept { return false; }
    void await_suspend(std::coroutine_handle<>) const noexcept {}
    void await_resume() const noexcept {}
    Pause(TaskFrame& task, Wait wait);
    Pause(const Pause&) = delete;
    ~Pause() { handle.Stop(); }
  };
  Pause await_transform(Wait wait) { return {*this, std::move(wait)}; }

  struct ThreadChange {
    TaskFrame& frame;
    bool toBackground;
    bool await_ready() const noexcept { return toBackground == frame._isInBackground; }
    void await_suspend(std::coroutine_handle<>) const {
      if (toBackground) frame.GoToBackground();
    }
    void await_resume() const noexcept {}
  };
  ThreadChange await_transform(toBackground) { return {*this, true}; }
  ThreadChange await_transform(toMain) { return {*this, false}; }

  // For the loop.
  static void CancelOwnerless();
  static void CancelAll();

 protected:
  struct End {
    bool await_ready() noexcept { return false; }
    template <class P>
    void await_suspend(std::coroutine_handle<P> frame) noexcept {
      static_cast<TaskFrame&>(frame.promise()).Ended();
    }
    void await_resume() noexcept {}
  };

  std::coroutine_handle<> _self;
  std::shared_ptr<TaskState> _state;
  Ref<Mortal> _owner;

 private:
  void Ended();
  void Finish();
  void GoToBackground();

  uint64_t _work = 0;  // the number of the background work it is in, or was in last
  bool _isInBackground = false;
  bool _hasEnded = false;
  TaskFrame *_previous = nullptr, *_next = nullptr;  // all tasks under way
};

}  // namespace Detail

template <class T = void>
class Task {
 public:
  class promise_type;

  Task() = default;
  explicit operator bool() const { return static_cast<bool>(_state); }
  bool IsDone() const { return _state && _state->isDone; }
  bool HasFailed() const { return IsDone() && _state->error; }
  // Of a task that is done; raises its error.
  T GetResult() const {
    if (!IsDone()) throw InvalidOperationError("The task is not done");
    if (_state->error) {
      _state->isObserved = true;
      std::rethrow_exception(_state->error);
    }
    if constexpr (std::is_void_v<T>) {
      return;
    } else if constexpr (std::is_copy_constructible_v<T>) {
      return *_state->value;
    } else {
      return std::move(*_state->value);
    }
  }

  struct Awaiter {
    std::shared_ptr<Detail::TaskResult<T>> state;
    Detail::TaskFrame* waiting = nullptr;
    Awaiter(std::shared_ptr<Detail::TaskResult<T>> of) : state(std::move(of)) {}
    Awaiter(const Awaiter&) = delete;
    ~Awaiter() {
      if (waiting) std::erase(state->waiting, waiting);
    }
    bool await_ready() const { return state->isDone; }
    template <class P>
    void await_suspend(std::coroutine_handle<P> frame) {
      waiting = &frame.promise();
      state->waiting.push_back(waiting);
    }
    T await_resume() const { return Task(state).GetResult(); }
  };
  friend Awaiter awaitTask(const Task& task) {
    if (!task._state) throw InvalidOperationError("There is no task to wait for");
    return task._state;
  }

 private:
  explicit Task(std::shared_ptr<Detail::TaskResult<T>> state) : _state(std::move(state)) {}
  std::shared_ptr<Detail::TaskResult<T>> _state;
};

namespace Detail {

template <class T>
class TaskPromise : public TaskFrame {
 public:
  template <class V>
  void return_value(V&& value) {
    static_cast<TaskResult<T>&>(*_state).value.emplace(std::forward<V>(value));
  }
};
template <>
class TaskPromise<void> : public TaskFrame {
 public:
  void return_void() {}
};

}  // namespace Detail

template <class T>
class Task<T>::promise_type : public Detail::TaskPromise<T> {
 public:
  promise_type() { Begin(); }
  // The coroutine's object comes first; a Mortal owns the task.
  template <class First, class... Rest>
  explicit promise_type(First& first, Rest&...) {
    if constexpr (std::is_convertible_v<First&, const Mortal&>) {
      this->_owner = const_cast<Mortal*>(static_cast<const Mortal*>(&first));
    }
    Begin();
  }
  Task get_return_object() { return Task(std::static_pointer_cast<Detail::TaskResult<T>>(this->_state)); }
  Detail::TaskFrame::End final_suspend() noexcept { return {}; }

  using Detail::TaskFrame::await_transform;
  template <class U>
  typename Task<U>::Awaiter await_transform(const Task<U>& task) {
    this->RequireMain();
    return awaitTask(task);
  }

 private:
  void Begin() {
    this->_self = std::coroutine_handle<promise_type>::from_promise(*this);
    this->_state = std::make_shared<Detail::TaskResult<T>>();
  }
};

Task<> delay(float seconds);  // of real time
Task<> nextFrame();

// Ends when all have ended; raises the first error in their order.
template <class T>
Task<> whenAll(std::vector<Task<T>> tasks) {
  std::exception_ptr first;
  for (const Task<T>& task : tasks) {
    try {
      (void)co_await task;
    } catch (...) {
      if (!first) first = std::current_exception();
    }
  }
  if (first) std::rethrow_exception(first);
}

namespace Detail {
Task<bool> waitFor(std::function<bool()> isDone, float seconds);
}

// Waits so many seconds of real time at most and tells whether the task is done. The task itself goes on.
template <class T>
Task<bool> waitFor(Task<T> task, float seconds) {
  return Detail::waitFor([task] { return task.IsDone(); }, seconds);
}

}  // namespace Engine
