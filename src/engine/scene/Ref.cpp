#include "engine/scene/Ref.h"

#include <mutex>

#include <fmt/format.h>

#include "engine/Errors.h"
#include "engine/TypeName.h"

namespace Engine {
namespace {

struct Slots {
  std::mutex lock;
  uint64_t lastSerial = 0;
  Detail::LifeSlot* free = nullptr;
  std::deque<Detail::LifeSlot> all;
};

// Handles in statics may be asked after the end of main, so this is never torn down.
Slots& slots() {
  static Slots& all = *new Slots;
  return all;
}

}  // namespace

void Detail::failOnNone(const char* type) {
  throw InvalidOperationError(
      fmt::format("{} was used, but there is none or it has been destroyed", readableName(type)));
}

void Detail::failOnMortal(const char* type) {
  throw ArgumentError(
      fmt::format("{} can only be held by a handle where a component implements it", readableName(type)));
}

Mortal::Mortal() {
  Slots& all = slots();
  const std::scoped_lock guard(all.lock);
  if (all.free) {
    _slot = all.free;
    all.free = _slot->nextFree;
  } else {
    _slot = &all.all.emplace_back();
  }
  _serial = ++all.lastSerial;
  _slot->serial.store(_serial, std::memory_order_relaxed);
}

Mortal::~Mortal() { Expire(); }

void Mortal::Expire() {
  if (!IsAlive()) return;
  Slots& all = slots();
  const std::scoped_lock guard(all.lock);
  _slot->serial.store(0, std::memory_order_relaxed);
  _slot->nextFree = std::exchange(all.free, _slot);
}

}  // namespace Engine
