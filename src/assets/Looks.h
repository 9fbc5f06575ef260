#pragma once
// How units look. One with a sheet that is called like its row, such as a boss, looks like nobody else; all others look
// like their class.

#include "assets/AnimationContainer.h"
#include "data/CoreComponents.h"
#include "database/Tables.h"

namespace DataAccess {

AssetContainers::AnimationContainer& clipsOf(const Database::Unit& row);
AssetContainers::AnimationContainer& clipsOf(Data::Entity unit);

}  // namespace DataAccess
