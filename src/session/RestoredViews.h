#pragma once
// Gives entities their scene objects: units when they come into being, and everything when a run is restored, since
// saves hold no objects.

#include "data/SceneLinks.h"
#include "data/ViewSettings.h"

namespace Systems {

// Sets up the view of a unit whose scene object stands.
void showUnit(Data::Entity unit, const Data::Assets::Units::Settings& settings);

// Rebuilds all that the world's entities had shown when it was saved.
void restoreViews(Norvec::World& world);

}  // namespace Systems
