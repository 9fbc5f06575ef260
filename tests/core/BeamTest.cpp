/*
 * Checks the geometry of beams: which points a beam covers, how it moves and changes length along
 * its own direction, and where two lines cross.
 */
#include "core/Beam.h"

#include <gtest/gtest.h>

#include "engine/Errors.h"

namespace Core {
namespace {

using glm::vec2;

// A width of 2 reaches 1 to either side, so 0.9 is inside and 1.1 outside. On the diagonal, (2,
// 2.7) is 0.7 / √2 = 0.495 away, just within the half width of 0.5.
TEST(Beam, ContainsWhatLiesInItsBand) {
  const struct {
    Beam beam;
    vec2 point;
    bool wanted;
  } cases[] = {
      {{{0, 0}, {10, 0}, 2, 5}, {3, 0.9f}, true},    {{{0, 0}, {10, 0}, 2, 5}, {3, 1.1f}, false},
      {{{0, 0}, {10, 0}, 2, 5}, {6, 0}, false},      {{{0, 0}, {10, 0}, 2, 0.5f}, {1, 0}, true},
      {{{0, 0}, {0, -4}, 2, 100}, {0.5f, -2}, true}, {{{0, 0}, {0, -4}, 2, 100}, {0, 1}, false},
      {{{0, 0}, {3, 3}, 1, 100}, {2, 2.7f}, true},   {{{0, 0}, {3, 3}, 1, 100}, {2, 2.8f}, false},
  };
  for (const auto& [beam, point, wanted] : cases) EXPECT_EQ(beam.Contains(point), wanted) << point.x << ' ' << point.y;
  // The point is 3 away, and its own radius of 3 adds to the half width of 1.
  EXPECT_TRUE(Beam({0, 0}, {10, 0}, 2, 99).Contains({5, -3}, 3));
  // Equal ends give no direction.
  EXPECT_THROW(Beam({1, 1}, {1, 1}, 1, 1), Engine::ArgumentError);
}

TEST(Beam, MovesAlongItself) {
  Beam beam({10, 0}, {0, 0}, 1, 100);
  beam.Shift(2);
  EXPECT_EQ(beam.Start(), vec2(8, 0));
  // The length is 10, and 10 - 15 = -5 turns the beam round: it now runs 5 from (8, 0) the other
  // way, to (13, 0).
  beam.Extend(-15, true);
  EXPECT_EQ(beam.Length(), 5);
  EXPECT_EQ(beam.End(), vec2(13, 0));
  beam.Extend(-5, true);
  EXPECT_EQ(beam.End(), beam.Start());
  // The normal points to the side of the given point and is as long as the beam, not of length 1.
  EXPECT_EQ(Beam({0, 0}, {10, 0}, 1, 100).GetNormal({5, 3}), vec2(0, 10));
}

TEST(LineLineIntersection, EndsWithTheSecondLine) {
  // The result is the fraction along the second line: (1, -1) to (1, 1) crosses halfway. Crossings
  // before its start give negative values; the third case would be at 1.5, past its end, and
  // yields nothing, as do parallel lines.
  EXPECT_EQ(LineLineIntersection({0, 0}, {2, 0}, {1, -1}, {1, 1}), 0.5f);
  EXPECT_EQ(LineLineIntersection({0, 0}, {2, 0}, {1, 1}, {1, 3}), -0.5f);
  EXPECT_EQ(LineLineIntersection({0, 0}, {2, 0}, {1, -3}, {1, -1}), std::nullopt);
  EXPECT_EQ(LineLineIntersection({0, 0}, {2, 0}, {0, 1}, {2, 1}), std::nullopt);
}

}  // namespace
}  // namespace Core
