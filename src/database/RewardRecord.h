#pragma once
// What a reward grants on this device.

#include "database/Tables.h"

namespace Database::DTO {

struct Reward {
  explicit Reward(const Database::Reward& row);

  RowId Id;
  int32_t Index;
  NumInt size;  // skills that it grants of the pool; at most what the pool holds
  NumInt threshold;
  Skill* skill = nullptr;
  std::optional<std::vector<Skill*>> pool;
};

}  // namespace Database::DTO
