#include "input/RoutedData.h"
