#include "input/SceneObjectCommutator.h"
