#pragma once
// Statuses that hurt again and again: burning units, and ground that burns whoever stands on it.

#include "data/MovementContracts.h"
#include "statuses/StatusSystem.h"

namespace Data::Components::Fight::Statuses {

struct DotState {  // seconds of a status's life
  Num nextTick, pastTime;
};

}  // namespace Data::Components::Fight::Statuses

namespace Systems {

// Hurts at once, and then each time the interval has passed. An interval of 0 is as long as the status lives. Merging
// doesn't touch the beat.
template <class T>
class ADotHandler : public IStatusHandler {
 public:
  bool OnAdded(Entity status) override {
    if (IntervalOf(status) <= 0) return false;
    const auto* life = status.TryGet<Expiring>();  // it may have begun before, and rested since
    status.Set(DotState{.nextTick = life ? life->time.Get() : 0});
    return true;
  }
  void OnRemoved(Entity status) override { status.Remove<DotState>(); }
  bool NoUpdate() const override { return false; }
  void Update(float dt, Entity status) override {
    auto& state = status.Get<DotState>();
    const auto* life = status.TryGet<Expiring>();
    state.pastTime.Set(life ? life->time.Get() : state.pastTime + dt);
    while (state.nextTick <= state.pastTime) {
      state.nextTick.Add(std::max(IntervalOf(status), SHORTEST_INTERVAL));
      Tick(status, status.Get<T>().damage);
    }
  }

 protected:
  virtual void Tick(Entity status, float damage) = 0;

 private:
  static constexpr float SHORTEST_INTERVAL = 0.001f;  // seconds

  static float IntervalOf(Entity status) {
    const float interval = status.Get<T>().tickInterval;
    const auto* lifetime = status.TryGet<Lifetime>();
    return interval == 0 && lifetime ? lifetime->value.Get() : interval;
  }
};

class BurningHandler final : public ADotHandler<Burning> {
 public:
  explicit BurningHandler(World&) {}
  bool OnAdded(Entity status) override;

 private:
  void Tick(Entity status, float damage) override;
};

// The ground burns where its target was when it began. From then on it has no owner, so it merges with no other.
struct GroundHandler final : IStatusHandler {
  explicit GroundHandler(World&) {}
  bool OnAdded(Entity status) override;
};

class BurningGroundHandler final : public ADotHandler<BurningGround> {
 public:
  explicit BurningGroundHandler(World& world);
  bool OnAdded(Entity status) override;

 private:
  void Tick(Entity status, float damage) override;

  IFilterProvider& _units;
  std::vector<Entity> _found;
};

}  // namespace Systems
