#pragma once
// How units look. One with a sheet that is called like its row, such as a boss, looks like nobody else; all others look
// like their class. Who is called "Great" and another's name, as GreatMower, is the same grown stronger to end a level,
// unless there is a sheet of that whole name.
// The player's creatures each have a sheet of their own colour, and share what they wear.

#include "assets/AnimationContainer.h"
#include "data/CoreComponents.h"
#include "data/Markers.h"
#include "database/Tables.h"

namespace DataAccess {

// How often a unit has fallen that rises again, as the last boss does. It keeps its row, but from then on looks like
// the row of its next life.
using Deaths = Data::Components::Ecs::ProtectedMarkable<int32_t, Data::Components::Dying>;

std::string lookOf(const Database::Unit& row);  // the name that its sheet and its face have, if they are its own
AssetContainers::AnimationContainer& clipsOf(const Database::Unit& row);
AssetContainers::AnimationContainer& clipsOf(Data::Entity unit);

}  // namespace DataAccess
