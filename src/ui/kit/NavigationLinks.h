#pragma once
// Links lists of elements with each other, for those whose neighbours should not be the ones that lie nearest.

#include <span>

#include "engine/canvas/Layout.h"
#include "input/routing/Navigation.h"

namespace UI::NavigationLinks {

using Items = std::span<InputRouting::INavigable* const>;

// Nobody above, below or beside them.
void Clear(Items items);
// One after the other from left to right, or from previous to next. Stitched, the last one leads to the first.
void SetupHorizontal(Items items, bool stitch);
void SetupConsequential(Items items, bool stitch);
// As a grid with fixed rows or columns shows them, line by line along the axis. From above a short last line the way
// leads to its last item; stitched, the end of a line leads to the start of the next one.
void SetupGrid(Items items, Engine::GridConstraint constraint, int constraintCount, Engine::GridAxis startAxis,
               bool stitch);

}  // namespace UI::NavigationLinks
