#include "engine/loop/Curve.h"

namespace Engine {

float Curve::At(float position) const {
  if (points.empty()) return 0;
  const auto right = std::ranges::upper_bound(points, position, {}, &Point::at);
  if (right == points.begin()) return points.front().value;
  if (right == points.end()) return points.back().value;
  const Point& a = *std::prev(right);
  const Point& b = *right;
  const float span = b.at - a.at;
  const float t = (position - a.at) / span;
  const float u = 1 - t;
  return u * u * (1 + 2 * t) * a.value + u * u * t * span * a.slopeAfter + t * t * (1 + 2 * u) * b.value -
         t * t * u * span * b.slopeBefore;
}

void readContent(const ContentValue& value, Curve& to) {
  to.points.clear();
  if (!value.IsList()) value.Fail("a list of points is expected");
  for (size_t i = 0; i < value.Count(); ++i) {
    const ContentValue written = value[i];
    if (!written.IsList() || (written.Count() != 2 && written.Count() != 4)) {
      written.Fail("a point is expected, as [at, value] or [at, value, slope before, slope after]");
    }
    const auto number = [&](size_t index) { return static_cast<float>(written[index].AsNumber()); };
    Curve::Point point{number(0), number(1), 0, 0};
    const bool hasSlopes = written.Count() == 4;
    if (!to.points.empty()) {
      Curve::Point& last = to.points.back();
      if (point.at <= last.at) written.Fail("points stand in order");
      const float straight = (point.value - last.value) / (point.at - last.at);
      if (value[i - 1].Count() == 2) last.slopeAfter = straight;
      point.slopeBefore = straight;
    }
    if (hasSlopes) {
      point.slopeBefore = number(2);
      point.slopeAfter = number(3);
    }
    to.points.push_back(point);
  }
}

}  // namespace Engine
