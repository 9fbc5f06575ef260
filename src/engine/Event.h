#pragma once
// Notices that others may listen to. `Subscription` is the listener's hold on an event or a message bus: it ends when
// it is dropped, and dropping it after the event itself has gone does nothing. While an event is being raised,
// listeners that were added meanwhile wait for the next time and those that were removed are skipped.

#include <functional>
#include <memory>
#include <utility>
#include <vector>

namespace Engine {

class Subscription {
 public:
  Subscription() = default;
  explicit Subscription(std::function<void()> end) : _end(std::move(end)) {}
  Subscription(Subscription&& other) noexcept : _end(std::exchange(other._end, nullptr)) {}
  Subscription& operator=(Subscription&& other) noexcept {
    if (this != &other) {
      Dispose();
      _end = std::exchange(other._end, nullptr);
    }
    return *this;
  }
  ~Subscription() { Dispose(); }

  void Dispose() {
    if (const auto end = std::exchange(_end, nullptr)) end();
  }
  explicit operator bool() const { return static_cast<bool>(_end); }

 private:
  std::function<void()> _end;
};

template <class... A>
class Event {
 public:
  using Listener = std::function<void(A...)>;

  Event() = default;
  Event(const Event&) = delete;
  Event& operator=(const Event&) = delete;

  [[nodiscard]] Subscription Subscribe(Listener listener) {
    auto entry = std::make_shared<Listener>(std::move(listener));
    _listeners->push_back(entry);
    return Subscription([list = std::weak_ptr(_listeners), entry = std::weak_ptr(entry)] {
      const auto gone = entry.lock();
      if (!gone) return;
      if (const auto listeners = list.lock()) std::erase(*listeners, gone);
      *gone = nullptr;
    });
  }

  void operator()(A... args) const {
    const auto snapshot = *_listeners;
    for (const auto& entry : snapshot) {
      const Listener listener = *entry;  // a copy, since it may remove itself while it runs
      if (listener) listener(args...);
    }
  }

  bool IsHeard() const { return !_listeners->empty(); }

 private:
  std::shared_ptr<std::vector<std::shared_ptr<Listener>>> _listeners =
      std::make_shared<std::vector<std::shared_ptr<Listener>>>();
};

}  // namespace Engine
