/*
 * Moves a value, or a sequence of parts on one timeline, as time passes. Step adds the frame's
 * time and calls MoveTo, which clamps it, works out the go and the eased progress, and then calls
 * the setter or has Show bring the parts to that time. Goto and Complete take the same path
 * through MoveTo. Callbacks may end the tween in the middle of a move, so the code holds copies of
 * what it calls and checks `hasEnded` afterwards.
 */
#include "engine/loop/Tween.h"

#include "engine/Errors.h"
#include "engine/loop/Scheduler.h"

namespace Engine {

namespace Detail {

struct TweenState : Running {
  static constexpr double tolerance = 1e-7;  // seconds; what rounding may keep a part from its end

  struct Part {
    double start;
    std::shared_ptr<TweenState> tween;  // or else
    std::function<void()> callback;
    // Set even when the callback is left out; cleared when the sequence runs back past its start.
    bool called = false;
  };

  // --- A value
  std::function<glm::dvec4()> get;
  std::shared_ptr<const std::function<void(const glm::dvec4&)>> set;  // shared: a call may clear this field
  glm::dvec4 from{0}, to{0};

  // --- A sequence
  bool isSequence = false;
  std::vector<Part> parts;  // by their start
  double lastStart = 0;     // of the part added last

  // --- Both
  double duration = 0;  // of one go; a tween with loops goes several times
  Ease kind = Ease::Linear;
  int loops = 1;
  bool yoyo = false;
  bool hasBegun = false;
  bool isComplete = false;
  bool isBackwards = false;
  double time = 0;        // from 0 to duration * loops
  int shownGo = 0;        // how far the parts of a sequence were brought: in which go,
  double shownUntil = 0;  // and to which time within it
  std::function<void()> onComplete, onRewind;

  double Total() const { return duration * loops; }

  // Forwards it ends once complete. Backwards it stays alive at 0, paused, so that Reverse can
  // play it again. The pause comes before onRewind, or it would undo a Reverse made in that
  // callback.
  bool Step() override {
    WaitFor(Wait::frame());
    MoveTo(time + (isBackwards ? -1. : 1.) * DeltaTime(), true);
    if (!isBackwards) return !isComplete;
    if (time > 0) return true;
    SetPaused(true);
    call(onRewind);
    return true;
  }

  // The parts are taken out before they are ended, so a Show still under way sees an empty list
  // and stops.
  void Release() override {
    for (const Part& part : std::exchange(parts, {}))
      if (part.tween) part.tween->End();
    get = nullptr;
    set = nullptr;
    onComplete = onRewind = nullptr;
  }

  static void call(const std::function<void()>& what) {
    if (const auto copy = what) copy();  // a copy, since the call may end the tween, which clears its callbacks
  }

  // The start value is read at the first move, not when the tween is made.
  void Begin() {
    if (std::exchange(hasBegun, true)) return;
    if (get) from = get();
  }

  // With a duration of 2 and 3 loops, time 2 gives go 0 at progress 1, and time 2.5 gives go 1 at
  // 0.25, or 0.75 with yoyo. A duration of 0 goes straight to progress 1.
  void MoveTo(double target, bool withCallbacks) {
    if (hasEnded || HasLostItsOwner()) return;
    Begin();
    time = std::clamp(target, 0., Total());
    // Right at the end of a go, the tween shows that end and not yet the start of the next go.
    const int go = duration > 0 ? std::min(static_cast<int>(std::ceil(time / duration)) - (time > 0), loops - 1) : 0;
    const bool isReturning = yoyo && go % 2 == 1;
    double progress = duration > 0 ? time / duration - go : 1;
    if (isReturning) progress = 1 - progress;
    const double eased = ease(kind, static_cast<float>(progress));
    if (isSequence) {
      // Goes that were passed in one move are still played to their end, so no part is skipped.
      // Without yoyo the parts are then taken back to 0 for the next go.
      for (; shownGo < go; ++shownGo) {
        Show(yoyo && shownGo % 2 == 1 ? 0 : duration, withCallbacks);
        if (!yoyo) Show(0, withCallbacks);
      }
      shownGo = go;
      Show(eased * duration, withCallbacks);
    } else if (const auto held = set) {
      (*held)(from + (to - from) * eased);
    }
    if (hasEnded) return;  // a callback has ended it
    // onComplete comes only on the change to complete, whatever `withCallbacks` says. Running back
    // clears the flag, so it can come again.
    const bool wasComplete = std::exchange(isComplete, time >= Total());
    if (isComplete && !wasComplete && !isBackwards) call(onComplete);
  }

  // Brings the parts to a time, in the order in which they are passed.
  void Show(double until, bool withCallbacks) {
    const double before = std::exchange(shownUntil, until);
    if (until >= before) {
      // By index and with the size asked each time, since a callback may empty the list. Complete
      // parts are left alone, so their setters aren't called every frame.
      for (size_t i = 0; i < parts.size() && parts[i].start <= until + tolerance; ++i) {
        if (const auto part = parts[i].tween) {
          if (!part->hasBegun || !part->isComplete) part->MoveTo(until - parts[i].start + tolerance, withCallbacks);
        } else if (!std::exchange(parts[i].called, true) && withCallbacks) {
          call(parts[i].callback);
        }
      }
    } else {
      // Last part first. A part that starts at 1 and stands at 0.5 is moved when going back to
      // 0.8, as 1.5 > 0.8; its target of -0.2 is clamped to 0.
      for (size_t i = parts.size(); i-- > 0 && i < parts.size();) {
        if (const auto part = parts[i].tween) {
          if (part->hasBegun && parts[i].start + part->time > until)
            part->MoveTo(until - parts[i].start, withCallbacks);
        } else if (parts[i].start > until) {
          parts[i].called = false;
        }
      }
    }
  }

  // The part's length counts as it is now; loops set on it later don't lengthen the sequence.
  // Parts with equal starts keep the order in which they were added.
  void Add(double start, Part part) {
    part.start = start;
    lastStart = start;
    if (part.tween) duration = std::max(duration, start + part.tween->Total());
    duration = std::max(duration, start);
    const auto place = std::upper_bound(parts.begin(), parts.end(), start,
                                        [](double time, const Part& other) { return time < other.start; });
    parts.insert(place, std::move(part));
  }
};

}  // namespace Detail

using Detail::Running;
using Detail::TweenState;

float ease(Ease kind, float t) {
  constexpr float quarter = 1.5707963f;
  switch (kind) {
    case Ease::Linear:
      return t;
    case Ease::InSine:
      return 1 - std::cos(t * quarter);
    case Ease::OutSine:
      return std::sin(t * quarter);
    case Ease::InQuint:
      return t * t * t * t * t;
    case Ease::OutCubic:
      return 1 - (1 - t) * (1 - t) * (1 - t);
    case Ease::OutExpo:
      // The formula alone would stop at 1 - 1/1024 and never quite arrive.
      return t >= 1 ? 1 : 1 - std::exp2(-10 * t);
  }
  return t;
}

Tween Tween::Make(Ref<Mortal> owner, std::function<glm::dvec4()> get, std::function<void(const glm::dvec4&)> set,
                  glm::dvec4 to, float seconds) {
  Tween tween;
  tween._state = std::make_shared<TweenState>();
  TweenState& state = *tween._state;
  state.owner = owner;
  state.get = std::move(get);
  // An empty setter stays a null pointer, which MoveTo tests before it calls.
  if (set) state.set = std::make_shared<const std::function<void(const glm::dvec4&)>>(std::move(set));
  state.to = to;
  state.duration = std::max(seconds, 0.f);
  state.WaitFor(Wait::frame());
  Running::Add(tween._state);
  return tween;
}

// Its duration grows with its parts. They must be there before the first step, because a sequence
// of length 0 ends with it.
Tween Tween::Sequence(Ref<Mortal> owner) {
  Tween tween = Make(owner, nullptr, nullptr, {}, 0);
  tween._state->isSequence = true;
  return tween;
}

Tween& Tween::SetEase(Ease kind) { return _state->kind = kind, *this; }
Tween& Tween::SetUnscaled() { return _state->segment = Segment::RealTime, *this; }
Tween& Tween::SetLoops(int times, bool yoyo) {
  _state->loops = std::max(times, 1);
  _state->yoyo = yoyo;
  return *this;
}
Tween& Tween::OnComplete(std::function<void()> call) { return _state->onComplete = std::move(call), *this; }
Tween& Tween::OnRewind(std::function<void()> call) { return _state->onRewind = std::move(call), *this; }

Tween& Tween::Append(const Tween& part) { return Insert(GetDuration(), part); }
Tween& Tween::Join(const Tween& part) { return Insert(static_cast<float>(_state->lastStart), part); }
// Being detached also marks a part as taken, so it can't be put into a second sequence.
Tween& Tween::Insert(float time, const Tween& part) {
  TweenState& state = *_state;
  if (!state.isSequence || !part._state || part._state->isDetached || part._state == _state)
    throw ArgumentError("Only a sequence takes parts, and each part only once");
  part._state->isDetached = true;
  state.Add(time, {.tween = part._state});
  return *this;
}
// A later Join starts where the interval starts. With a duration of 2, -0.5 makes the next Append
// begin at 1.5, but a Join at 2.
Tween& Tween::AppendInterval(float seconds) {
  _state->lastStart = _state->duration;
  _state->duration = std::max(_state->duration + seconds, 0.);
  return *this;
}
Tween& Tween::AppendCallback(std::function<void()> call) {
  _state->Add(_state->duration, {.callback = std::move(call)});
  return *this;
}

// Also wakes a tween that waits at its start after a rewind.
void Tween::Reverse() {
  if (!_state) return;
  _state->isBackwards = !_state->isBackwards;
  _state->SetPaused(false);
}
void Tween::Kill() {
  if (_state) _state->End();
}
void Tween::Complete(bool withCallbacks) {
  if (!IsActive()) return;
  // Keeps the state alive if a callback gives this handle another tween. The direction is set
  // forwards because MoveTo calls no onComplete backwards.
  const auto state = _state;
  state->isBackwards = false;
  state->MoveTo(INFINITY, withCallbacks);
  state->End();
}
// Counts over all goes, and is clamped to the whole length.
void Tween::Goto(float seconds) {
  if (IsActive()) _state->MoveTo(seconds, false);
}
// The start stays, so the value jumps at the next move: halfway from 0 to 10 it is 5, and with a
// new end of 20 it becomes 10.
void Tween::ChangeEndValue(const glm::dvec4& to) {
  if (_state) _state->to = to;
}

bool Tween::IsActive() const { return _state && !_state->hasEnded && !_state->HasLostItsOwner(); }
bool Tween::IsPlaying() const { return IsActive() && !_state->isPaused; }
float Tween::GetDuration() const { return _state ? static_cast<float>(_state->duration) : 0; }
float Tween::GetElapsed() const { return _state ? static_cast<float>(_state->time) : 0; }

}  // namespace Engine
