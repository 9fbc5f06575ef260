#pragma once
// When the units of a rule set are due. An exact time delivers all of them at once; an interval the first at its start,
// the last at its end and the others evenly between. Whatever fell due since the last pass is delivered at the next
// one.

#include "data/Spawning.h"

namespace Systems::Spawning {

// Units of one rule set that fall due after `previous` and up to `now`, in seconds of the run.
int dueUnits(const Data::Components::RuleSet& ruleSet, float now, float previous);

}  // namespace Systems::Spawning
