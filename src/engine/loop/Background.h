#pragma once
// Work that takes its time (files, decoding, the network) goes to threads of its own; its result comes back to the main
// loop, between the updates and the late updates. In driven runs the loop waits for all that was begun before and takes
// the results in the order in which the work was begun, so that every run is the same.

#include <cstdint>
#include <functional>

namespace Engine::Background {

// `done` is called on the main loop. An error that `work` lets out is logged, and `done` is called nevertheless.
// Returns a number to forget it by.
uint64_t run(std::function<void()> work, std::function<void()> done);
// The same for files that lean on each other: such works end in the order in which they were begun, whoever began them.
uint64_t runInTurn(std::function<void()> work, std::function<void()> done);
// Waits until the work has ended; `done` will not be called.
void forget(uint64_t number);

// For the loop: delivers results; waits for what is owed, if it should.
void deliver(bool wait);
// Waits for all work and drops the results.
void clear();

}  // namespace Engine::Background
