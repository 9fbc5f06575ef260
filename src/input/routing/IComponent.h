#include "input/IComponent.h"
