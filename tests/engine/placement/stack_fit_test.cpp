/*
 * Checks the steps beneath the shift searches: the offsets of a rig's outer machines, the
 * footprint they form with the picture, the walk along a segment up to the limit, and the search
 * for any shift that fits. The size of the feasible box is checked beside that search because it
 * can be positive where nothing fits.
 */
#include "engine/placement/stack_fit.h"

#include <gtest/gtest.h>

#include <limits>

#include "tests/engine/placement/regions.h"

namespace kavel {
namespace {

constexpr std::int32_t kHuge = std::numeric_limits<std::int32_t>::max();

TEST(StackFit, OffsetsOfTheCornerMachines) {
  struct Case {
    StackGrid grid;
    double scale;
    std::vector<Point2> offsets;
  };
  // Offsets are fractions of the scale: the outer two of three units at pitch 0.5 lie 0.5 / 2 =
  // 0.25 from the centre, and the middle one is not listed. One column gives two entries, and
  // kHuge by kHuge machines still give four. A zero scale gives none.
  const Case cases[] = {
      {{true, 3, 1, 0.5, 9}, 2, {{0, 0.25}, {0, -0.25}}},
      {{true, 2, 2, 1, 3}, 2, {{-0.75, 0.25}, {0.75, 0.25}, {-0.75, -0.25}, {0.75, -0.25}}},
      {{true, 3, 1, 0.5, 9}, 0, {}},
      {{false, 3, 1, 0.5, 9}, 2, {}},
      {{true, 1, 1, 0.5, 9}, 2, {}},
      {{true, kHuge, kHuge, 0, 0}, 1, {{}, {}, {}, {}}},
  };
  for (const Case& c : cases) EXPECT_EQ(TileOffsets(c.grid, c.scale), c.offsets) << c.scale;
}

TEST(StackFit, TheWayToTheLimitStopsInsideIt) {
  const ShiftRegion region = SquareRegion();
  const Footprint picture = PictureFootprint(region);
  const Point2 reached = FitFootprintOnSegment(region, picture, {0, 0}, {2, 0});
  EXPECT_TRUE(FootprintFitsRegion(region, picture, reached));
  // Twenty halvings of a way of length 2 leave an error of at most 2 / 2^20, about 2e-6.
  EXPECT_NEAR(reached.x, 0.5, 2 * std::ldexp(1, -20));
  // The bisection stops just short of a target that fits.
  const Point2 short_of_target = FitFootprintOnSegment(region, picture, {0, 0}, {0.25, 0});
  EXPECT_LT(short_of_target.x, 0.25);
  EXPECT_NEAR(short_of_target.x, 0.25, std::ldexp(1, -20));
}

TEST(StackFit, FindsAShiftWhereOneExists) {
  struct Case {
    const char* name;
    ShiftRegion region;
    std::vector<Point2> offsets;
    Point2 box;
    bool found;
  };
  ShiftRegion aside = SquareRegion();
  for (Point2& p : aside.polygon) p.x += 3;
  // The box is the region's extent less the footprint's. For the rig off its centre the numbers
  // include a picture at no offset: it spans -0.5 to 1.1 across and -0.5 to 0.9 up, leaving 2 -
  // 1.6 = 0.4 and 2 - 1.4 = 0.6. The region without area has a box of 1 by 1 and still holds no
  // picture.
  const Case cases[] = {
      {"centred", SquareRegion(), {}, {1, 1}, true},
      {"beside the axis", aside, {}, {1, 1}, true},
      {"a rig off its centre", SquareRegion(), {{0.2, 0.4}, {0.6, 0.4}}, {0.4, 0.6}, true},
      {"larger than the region", SquareRegion(0.4), {}, {}, false},
      {"machines too far apart", SquareRegion(), {{-0.6, 0}, {0.6, 0}}, {}, false},
      {"without area", {.polygon = {{0, 0}, {1, 1}, {2, 2}}}, {}, {1, 1}, false},
      {"dented", LRegion(), {}, {1.5, 1.5}, true},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.name);
    const Footprint footprint = PictureFootprint(c.region, c.offsets);
    const Point2 box = FeasibleShiftBoxSize(c.region, footprint);
    EXPECT_NEAR(box.x, c.box.x, 1e-12);
    EXPECT_NEAR(box.y, c.box.y, 1e-12);
    const std::optional<Point2> shift = FindFittingShift(c.region, footprint);
    ASSERT_EQ(shift.has_value(), c.found);
    EXPECT_EQ(shift && FootprintFitsRegion(c.region, footprint, *shift), c.found);
  }
}

}  // namespace
}  // namespace kavel
