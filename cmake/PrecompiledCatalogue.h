// All components and messages, for the folders from `data` on.
#pragma once
#include "Precompiled.h"

#include "data/Catalogue.h"
#include "data/ModifierManager.h"
#include "ecs/RecordManager.h"
#include "ecs/System.h"

#include "ComponentInstances.h"
