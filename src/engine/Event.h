#pragma once
// Notices that others may listen to. `Subscription` is the listener's hold on an event or a message bus: it ends when
// it is dropped, and dropping it after the event itself has gone does nothing. Listeners are called in the order in
// which they subscribed. While an event is being raised, those that were added meanwhile wait for the next time and
// those that were removed are skipped. Raising allocates nothing.

#include <algorithm>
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

// One subscription that ends all of these, in order.
template <class... S>
[[nodiscard]] Subscription join(S... subscriptions) {
  auto all = std::make_shared<std::vector<Subscription>>();
  (all->push_back(std::move(subscriptions)), ...);
  return Subscription([all] {
    for (Subscription& one : *all) one.Dispose();
  });
}

template <class... A>
class Event {
 public:
  using Listener = std::function<void(A...)>;

  Event() = default;
  Event(const Event&) = delete;
  Event& operator=(const Event&) = delete;

  [[nodiscard]] Subscription Subscribe(Listener listener) {
    if (!_list) _list = std::make_shared<List>();
    _list->entries.push_back(std::make_unique<Entry>(Entry{std::move(listener)}));
    return Subscription([list = std::weak_ptr(_list), entry = _list->entries.back().get()] {
      if (const auto alive = list.lock()) alive->Remove(*entry);
    });
  }

  void operator()(A... args) const {
    if (!IsHeard()) return;
    const std::shared_ptr<List> list = _list;  // outlives an event that is destroyed by a listener
    const Raising raising(*list);
    std::exception_ptr failure;
    const size_t count = list->entries.size();
    for (size_t i = 0; i < count; ++i) {
      const Entry& entry = *list->entries[i];
      if (entry.gone) continue;
      try {
        entry.listener(args...);
      } catch (...) {
        if (!failure) failure = std::current_exception();
      }
    }
    if (failure) std::rethrow_exception(failure);
  }

  bool IsHeard() const { return _list && _list->entries.size() > _list->gone; }

  // Forgets every listener; their subscriptions turn idle.
  void Clear() {
    if (!_list) return;
    for (auto& entry : _list->entries) entry->gone = true;
    _list.reset();
  }

 private:
  struct Entry {
    Listener listener;
    bool gone = false;
  };
  struct List {
    std::vector<std::unique_ptr<Entry>> entries;
    int depth = 0;    // how many publications are under way
    size_t gone = 0;  // entries to be swept: all at once, so that leaving costs the same in a long list

    // A listener's own captures may unsubscribe others when they go, so they go last.
    void Remove(Entry& entry) {
      if (std::exchange(entry.gone, true)) return;
      ++gone;
      if (depth > 0) return;
      const Listener last = std::move(entry.listener);
      if (gone * 2 > entries.size()) Sweep();
    }
    void Sweep() {
      std::vector<std::unique_ptr<Entry>> last;
      for (auto& entry : entries)
        if (entry->gone) last.push_back(std::move(entry));
      std::erase(entries, nullptr);
      gone = 0;
    }
  };
  struct Raising {
    explicit Raising(List& raised) : list(raised) { ++list.depth; }
    ~Raising() {
      if (--list.depth == 0 && list.gone > 0) list.Sweep();
    }
    List& list;
  };

  std::shared_ptr<List> _list;
};

}  // namespace Engine
