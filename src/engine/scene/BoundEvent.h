#pragma once
// A control's event that content can bind to operations: "@panel Apply", or with a fixed value "@panel SetPage 3" or
// "@panel SetCurrentForced @panel/apply"; several in a list. Code listens to it as to any event; listeners come after
// what content has bound.

#include <any>
#include <vector>

#include "engine/Event.h"
#include "engine/scene/Editor.h"

namespace Engine {

// One binding. The operation is one of the object's components, or `SetActive` of the object itself.
struct BoundCall {
  Ref<SceneObject> object;
  Ref<Component> component;
  const Operation* operation = nullptr;
  std::any value;  // the one written in content

  void operator()(const std::any& sent) const;
};

// `sent` is the type of the value that comes with the event; none without one.
void readCalls(const ContentValue& value, const std::type_info* sent, std::vector<BoundCall>& calls);

template <class... A>
class BoundEvent {
 public:
  BoundEvent() = default;
  BoundEvent(const BoundEvent& other) : _calls(other._calls) {}
  BoundEvent& operator=(const BoundEvent& other) {
    _calls = other._calls;  // listeners stay with the original
    return *this;
  }

  [[nodiscard]] Subscription Subscribe(typename Event<A...>::Listener listener) {
    return _listeners.Subscribe(std::move(listener));
  }
  const std::vector<BoundCall>& GetCalls() const { return _calls; }  // that content has bound
  bool IsHeard() const { return !_calls.empty() || _listeners.IsHeard(); }
  void operator()(A... args) const {
    if (!_calls.empty()) {
      std::any sent;
      if constexpr (sizeof...(A) == 1) sent = std::any(args...);
      const auto calls = _calls;
      for (const BoundCall& call : calls) call(sent);
    }
    _listeners(args...);
  }

  friend void readContent(const ContentValue& value, BoundEvent& to) {
    const std::type_info* sent = nullptr;
    if constexpr (sizeof...(A) == 1) ((sent = &typeid(A)), ...);
    readCalls(value, sent, to._calls);
  }
  friend void redirectContent(BoundEvent& event, const Copies& copies) {
    for (BoundCall& call : event._calls) {
      copies.Redirect(call.object);
      copies.Redirect(call.component);
      if (auto* object = std::any_cast<Ref<SceneObject>>(&call.value)) copies.Redirect(*object);
    }
  }

 private:
  std::vector<BoundCall> _calls;
  Event<A...> _listeners;
};

}  // namespace Engine
