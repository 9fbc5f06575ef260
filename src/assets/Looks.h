#pragma once
// How units look. One with a sheet that is called like its row, such as a boss, looks like nobody else; all others look
// like their class. The player's creatures each have a sheet of their own colour, and share what they wear.

#include "assets/AnimationContainer.h"
#include "data/CoreComponents.h"
#include "data/Markers.h"
#include "database/Tables.h"

namespace DataAccess {

// How often one who gets up again has fallen. He keeps his row, and looks like that of his next life.
using Deaths = Data::Components::Ecs::ProtectedMarkable<int32_t, Data::Components::Dying>;

AssetContainers::AnimationContainer& clipsOf(const Database::Unit& row);
AssetContainers::AnimationContainer& clipsOf(Data::Entity unit);

}  // namespace DataAccess
