#include "engine/loop/Background.h"

#include <condition_variable>
#include <thread>

#include "engine/Log.h"

namespace Engine {
namespace {

struct Item {
  uint64_t number;
  std::function<void()> work, done;
  bool isInTurn;
  bool hasEnded = false;
};

class Threads {
 public:
  Threads() {
    for (int i = 0; i < 3; ++i) _threads.emplace_back([this] { Work(); });
  }
  ~Threads() {
    {
      const std::scoped_lock guard(_lock);
      _ending = true;
    }
    _changed.notify_all();
    for (std::thread& thread : _threads) thread.join();
  }

  uint64_t Add(std::function<void()> work, std::function<void()> done, bool isInTurn) {
    const std::scoped_lock guard(_lock);
    auto item = std::make_shared<Item>(Item{++_lastNumber, std::move(work), std::move(done), isInTurn});
    _owed.push_back(item);
    _waiting.push_back(std::move(item));
    _changed.notify_all();
    return _lastNumber;
  }

  void Forget(uint64_t number) {
    std::unique_lock guard(_lock);
    const auto found =
        std::find_if(_owed.begin(), _owed.end(), [&](const auto& item) { return item->number == number; });
    if (found == _owed.end()) return;
    const std::shared_ptr<Item> item = *found;
    _changed.wait(guard, [&] { return item->hasEnded; });
    std::erase(_owed, item);
  }

  // What has ended, in the order in which it was begun; `wait` for all there is now.
  std::vector<std::shared_ptr<Item>> FindEnded(bool wait) {
    const auto hasEnded = [](const auto& item) { return item->hasEnded; };
    std::unique_lock guard(_lock);
    if (wait) _changed.wait(guard, [&] { return std::ranges::all_of(_owed, hasEnded); });
    std::vector<std::shared_ptr<Item>> ended;
    std::ranges::copy_if(_owed, std::back_inserter(ended), hasEnded);
    return ended;
  }

  // False when it was forgotten.
  bool Take(const std::shared_ptr<Item>& item) {
    const std::scoped_lock guard(_lock);
    return std::erase(_owed, item) > 0;
  }

 private:
  // The first one that may begin.
  auto FindNext() {
    return std::ranges::find_if(_waiting, [&](const auto& item) { return !item->isInTurn || !_isTurnTaken; });
  }

  void Work() {
    std::unique_lock guard(_lock);
    while (true) {
      auto next = _waiting.end();
      _changed.wait(guard, [&] {
        next = FindNext();
        return next != _waiting.end() || (_ending && _waiting.empty());
      });
      if (next == _waiting.end()) return;
      const std::shared_ptr<Item> item = std::move(*next);
      _waiting.erase(next);
      if (item->isInTurn) _isTurnTaken = true;
      guard.unlock();
      try {
        item->work();
      } catch (const std::exception& error) {
        Log::exception(error);
      }
      item->work = nullptr;
      guard.lock();
      item->hasEnded = true;
      if (item->isInTurn) _isTurnTaken = false;
      _changed.notify_all();
    }
  }

  std::mutex _lock;
  std::condition_variable _changed;
  std::vector<std::shared_ptr<Item>> _owed;
  std::deque<std::shared_ptr<Item>> _waiting;
  uint64_t _lastNumber = 0;
  bool _isTurnTaken = false;
  bool _ending = false;
  std::vector<std::thread> _threads;  // last: they use all of the above
};

Threads& threads() {
  static Threads all;
  return all;
}

}  // namespace

uint64_t Background::run(std::function<void()> work, std::function<void()> done) {
  return threads().Add(std::move(work), std::move(done), false);
}

uint64_t Background::runInTurn(std::function<void()> work, std::function<void()> done) {
  return threads().Add(std::move(work), std::move(done), true);
}

void Background::forget(uint64_t number) { threads().Forget(number); }

void Background::Errand::Begin(std::function<void()> work, std::function<void(const std::string&)> done) {
  Finish();
  const auto mistake = std::make_shared<std::string>();
  _number = runInTurn(
      [mistake, work = std::move(work)] {
        try {
          work();
        } catch (const std::exception& error) {
          *mistake = error.what();
          throw;
        }
      },
      [this, mistake, done = std::move(done)] {
        _number = 0;
        done(*mistake);
      });
}

void Background::Errand::Finish() {
  if (_number) forget(std::exchange(_number, 0));
}

void Background::deliver(bool wait) {
  for (const auto& item : threads().FindEnded(wait))
    if (threads().Take(item)) item->done();  // may forget another
}

void Background::clear() {
  for (const auto& item : threads().FindEnded(true)) threads().Take(item);
}

}  // namespace Engine
