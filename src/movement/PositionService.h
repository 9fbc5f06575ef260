#pragma once
// Answers who is near, over the crowd simulator. See MovementContracts.h.

#include <map>

#include "data/MovementContracts.h"

namespace Systems {

class PositionService final : public Data::IPositionService {
 public:
  Data::IFilterProvider& Filters(Norvec::World& world) override;

 private:
  struct Entry;
  std::map<int16_t, std::shared_ptr<Entry>> _worlds;  // by id; those that were disposed are gone
};

// All units of a world, by where they stand.
Data::IFilterProvider& unitsOf(Norvec::World& world);

}  // namespace Systems
