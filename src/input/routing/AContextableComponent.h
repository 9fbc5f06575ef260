#include "input/AContextableComponent.h"
