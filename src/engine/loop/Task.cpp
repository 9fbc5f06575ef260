/*
 * Resumes tasks on the main loop, moves them to background work and back, and cancels those whose
 * owner has gone. Every frame joins the list behind `newest` when made and leaves it when
 * destroyed. GoOn resumes a task after a pause, a background trip or an awaited task; Finish and
 * Cancel destroy the coroutine and then resume those that wait for it.
 */
#include "engine/loop/Task.h"

#include "engine/Log.h"
#include "engine/loop/Background.h"
#include "engine/loop/Clock.h"
#include "engine/loop/Scheduler.h"

namespace Engine {

namespace Detail {
namespace {

TaskFrame* newest = nullptr;  // of all tasks under way

struct PausedTask final : Running {
  explicit PausedTask(TaskFrame& of) : task(of) { segment = Segment::RealTime; }
  bool Step() override {
    task.GoOn();
    return false;
  }
  // Stays valid while this waits: the Pause lives in the coroutine's frame and stops its handle
  // when that goes.
  TaskFrame& task;
};

}  // namespace

TaskState::~TaskState() {
  if (!error || isObserved) return;
  try {
    std::rethrow_exception(error);
  } catch (const TaskEnded&) {
  } catch (const std::exception& unseen) {
    Log::exception(unseen, "a task that nobody awaits");
  }
}

// Takes each waiter off before resuming it, since resuming can change the list.
void TaskState::Finish() {
  isDone = true;
  while (!waiting.empty()) {  // those that end meanwhile take themselves off the list
    TaskFrame* next = waiting.front();
    waiting.erase(waiting.begin());
    next->GoOn();
  }
}

TaskFrame::TaskFrame() : _previous(newest) {
  if (newest) newest->_next = this;
  newest = this;
}

TaskFrame::~TaskFrame() {
  if (_previous) _previous->_next = _next;
  (_next ? _next->_previous : newest) = _previous;
}

void TaskFrame::GoOn() {
  if (HasLostItsOwner()) return Cancel();
  _self.resume();
}

// Destroying the coroutine destroys this frame too, so the state is held by a copy. A task that
// ended in the background keeps its result.
void TaskFrame::Cancel() {
  if (_isInBackground) Background::forget(_work);
  const auto state = _state;
  if (!_hasEnded) state->error = std::make_exception_ptr(TaskEnded("The task has ended with its owner"));
  _self.destroy();
  state->Finish();
}

void TaskFrame::Ended() {
  _hasEnded = true;
  if (!_isInBackground) Finish();
}

void TaskFrame::Finish() {
  const auto state = _state;
  _self.destroy();
  state->Finish();
}

// toMain merely suspends, so the first call returns and the second one resumes the task or
// finishes it.
void TaskFrame::GoToBackground() {
  _isInBackground = true;
  _work = Background::run([this] { _self.resume(); },
                          [this] {
                            _isInBackground = false;
                            _hasEnded ? Finish() : GoOn();
                          });
}

void TaskFrame::RequireMain() const {
  if (_isInBackground) throw InvalidOperationError("A task waits on the main loop only: co_await toMain() first");
}

TaskFrame::Pause::Pause(TaskFrame& task, Wait wait) : frame(task) {
  task.RequireMain();
  const auto paused = std::make_shared<PausedTask>(task);
  paused->WaitFor(std::move(wait));
  handle = Running::Add(paused);
}

void TaskFrame::CancelOwnerless() {
  for (TaskFrame* task = newest; task;) {
    if (!task->HasLostItsOwner()) {
      task = task->_previous;
      continue;
    }
    task->Cancel();
    task = newest;  // others may have ended with it
  }
}

// Emptying the lists first keeps Finish from resuming tasks that are about to go.
void TaskFrame::CancelAll() {
  for (TaskFrame* task = newest; task; task = task->_previous) task->_state->waiting.clear();
  while (newest) newest->Cancel();
}

Task<bool> waitFor(std::function<bool()> isDone, float seconds) {
  const double end = Clock::unscaledTime() + seconds;
  const std::function<bool()> isOver = [isDone, end] { return isDone() || Clock::unscaledTime() >= end; };
  // Asked once more afterwards, so a task done right at the deadline counts as done.
  co_await Wait::until(isOver);
  co_return isDone();
}

}  // namespace Detail

Task<> delay(float seconds) { co_await Wait::seconds(seconds); }
Task<> nextFrame() { co_await Wait::frame(); }

}  // namespace Engine
