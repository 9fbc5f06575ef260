#pragma once
// A curve through points, as content draws it: [[0, 0], [0.5, 1], [1, 0]] joins them by straight lines; a point with
// two more numbers has slopes, before and after it. Outside of its points a curve is level.

#include <vector>

#include "engine/scene/ContentValue.h"

namespace Engine {

struct Curve {
  struct Point {
    float at, value;
    float slopeBefore, slopeAfter;
  };
  std::vector<Point> points;

  float At(float position) const;  // 0 without any points
};

void readContent(const ContentValue& value, Curve& to);

}  // namespace Engine
