#pragma once
// Copies of projectiles are numbered within their generation, so that each copy of a chained ray finds its own chain.

#include "data/Projectiles.h"

namespace Systems {

struct Generation {
  int startIndex;  // of the first copy
  int size;
};

// When every member of a generation is copied that many times: the numbers that this member's copies get.
inline Generation CalculateNextGeneration(const Data::Components::Duplicated& member, int copies) {
  return {member.generationSize + copies * (member.duplicateNumber - 1), member.generationSize * (copies + 1)};
}

}  // namespace Systems
