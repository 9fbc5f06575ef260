#pragma once
// Work that takes its time (files, decoding, the network) goes to threads of its own; its result comes back to the main
// loop, between the updates and the late updates. In driven runs the loop waits for all that was begun before and takes
// the results in the order in which the work was begun, so that every run is the same.

#include <cstdint>
#include <functional>
#include <string>

namespace Engine::Background {

// `done` is called on the main loop. An error that `work` lets out is logged, and `done` is called nevertheless.
// Returns a number to forget it by.
uint64_t run(std::function<void()> work, std::function<void()> done);
// The same for files that lean on each other: such works end in the order in which they were begun, whoever began them.
uint64_t runInTurn(std::function<void()> work, std::function<void()> done);
// Waits until the work has ended; `done` will not be called.
void forget(uint64_t number);

// What its owner does again and again in turn, such as writing a file. One work waits for the one before it, and the
// owner for the last one.
class Errand {
 public:
  Errand() = default;
  ~Errand() { Finish(); }
  Errand(const Errand&) = delete;
  Errand& operator=(const Errand&) = delete;

  // `done` hears why the work has failed; an empty text: it hasn't.
  void Begin(std::function<void()> work, std::function<void(const std::string& mistake)> done);
  // Waits until it has ended; `done` will not be called.
  void Finish();
  bool IsUnderWay() const { return _number != 0; }

 private:
  uint64_t _number = 0;
};

// For the loop: delivers results; waits for what is owed, if it should.
void deliver(bool wait);
// Waits for all work and drops the results.
void clear();

}  // namespace Engine::Background
