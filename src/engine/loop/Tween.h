#pragma once
// Tweens: values that run from here to there by themselves, and sequences of them.
//
//   const auto fadeIn = Tween::Value<float>(this, 0, 1, 0.4f, [this](float alpha) { _group->alpha = alpha; });
//   _opening.Complete();
//   _opening = Tween::Sequence(this).AppendInterval(0.2f).Append(fadeIn).OnComplete([this] { ShowButtons(); });
//
// A tween plays from the next frame on, belongs to an object or component and ends with it without a further call. A
// handle may be dropped; copies mean the same tween, and one that has ended takes calls without effect.

#include <functional>
#include <memory>
#include <type_traits>

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

#include "engine/Enum.h"
#include "engine/scene/Ref.h"

namespace Engine {

ENUM(Ease, Linear, InSine, OutSine, InQuint, OutCubic, OutExpo)

float ease(Ease kind, float progress);

namespace Detail {
struct TweenState;
}

class Tween {
 public:
  Tween() = default;

  // From the value there is when the tween begins. Whole numbers go through all that lie between.
  template <class T>
  static Tween To(Ref<Mortal> owner, std::function<T()> get, std::function<void(T)> set, T to, float seconds) {
    return Make(
        owner, [get = std::move(get)] { return pack(get()); },
        [set = std::move(set)](const glm::dvec4& value) { set(unpack<T>(value)); }, pack(to), seconds);
  }
  template <class T>
  static Tween Value(Ref<Mortal> owner, T from, T to, float seconds, std::function<void(T)> set) {
    return To<T>(
        owner, [from] { return from; }, std::move(set), to, seconds);
  }
  static Tween Sequence(Ref<Mortal> owner);

  // How it plays; to be said before it begins.
  Tween& SetEase(Ease kind);                      // of a sequence: of the whole, on top of its parts' own
  Tween& SetUnscaled();                           // goes on at time scale 0; parts follow their sequence
  Tween& SetLoops(int times, bool yoyo = false);  // yoyo: every other time backwards
  Tween& OnComplete(std::function<void()> call);
  Tween& OnRewind(std::function<void()> call);  // played backwards to its start, where it waits

  // Sequences only. What is appended begins at the end of all there is so far; a joined one with the one added last.
  Tween& Append(const Tween& part);
  Tween& Join(const Tween& part);
  Tween& Insert(float time, const Tween& part);
  Tween& AppendInterval(float seconds);  // a negative one shortens the end
  Tween& AppendCallback(std::function<void()> call);

  void Reverse();  // plays on the other way
  void Kill();     // leaves everything where it is
  // Goes to the end at once. Callbacks that still lie ahead are left out unless wanted; `OnComplete` is called.
  void Complete(bool withCallbacks = false);
  // Goes to a time and plays on from there; leaves out the callbacks on the way.
  void Goto(float seconds);
  template <class T>
  void ChangeEnd(T to) {
    ChangeEndValue(pack(to));
  }

  bool IsActive() const;      // it has not ended
  bool IsPlaying() const;     // and doesn't wait at its start
  float GetDuration() const;  // of one go
  float GetElapsed() const;

 private:
  template <class T>
  static glm::dvec4 pack(T value) {
    if constexpr (std::is_arithmetic_v<T>) {
      return {static_cast<double>(value), 0, 0, 0};
    } else {
      glm::dvec4 all(0);
      for (int i = 0; i < T::length(); ++i) all[i] = value[i];
      return all;
    }
  }
  template <class T>
  static T unpack(const glm::dvec4& all) {
    if constexpr (std::is_integral_v<T>) {
      return static_cast<T>(std::llround(all.x));
    } else if constexpr (std::is_floating_point_v<T>) {
      return static_cast<T>(all.x);
    } else {
      return T(all);
    }
  }
  static Tween Make(Ref<Mortal> owner, std::function<glm::dvec4()> get, std::function<void(const glm::dvec4&)> set,
                    glm::dvec4 to, float seconds);
  void ChangeEndValue(const glm::dvec4& to);

  std::shared_ptr<Detail::TweenState> _state;
};

}  // namespace Engine
