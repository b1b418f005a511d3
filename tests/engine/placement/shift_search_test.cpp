/*
 * Checks the searches that find a lens shift whose picture lies within a region. The fast
 * nearest-shift search is compared with a plain one over random outlines; the others are held to
 * worked examples, to outlines that are degenerate, broken or slow to search, and to the rule that
 * a returned shift is finite and fits. Each search takes a footprint, built beforehand from the
 * region's picture size and the offsets of the machines.
 */
#include "engine/placement/shift_search.h"

#include <gtest/gtest.h>

#include <limits>
#include <random>

#include "engine/placement/nearest_shift.h"
#include "tests/engine/placement/every_pair_search.h"
#include "tests/engine/placement/regions.h"

namespace kavel {
namespace {

constexpr double kNaN = std::numeric_limits<double>::quiet_NaN();

// Source of random outlines, rigs and targets. All draws come from one generator with a fixed
// seed, so adding, removing or reordering a draw changes the cases that follow.
class RandomRegions {
 public:
  // A concave star, more irregular than any real image circle.
  ShiftRegion Star() {
    ShiftRegion region{.polygon = {}, .width = Number(0.3, 0.9), .aspect = Number(0.4, 1.2)};
    const int points = static_cast<int>(Number(3, 14));
    for (int i = 0; i < points; ++i) {
      // The jitter stays below half a step, so neighbouring vertices keep their order by angle and
      // at least a fifth of a step between them.
      const double angle = (i + Number(-0.4, 0.4)) * 2 * 3.14159265358979 / points;
      const double radius = Number(0.4, 1.5);
      region.polygon.push_back({radius * std::cos(angle), radius * std::sin(angle)});
    }
    return region;
  }

  // Steps on a coarse grid, with a slot exactly as wide as the picture, so that many pictures just
  // touch the outline.
  ShiftRegion Stairs() {
    // The outline climbs the left side, crosses the steps to the right and returns along the
    // bottom, so it runs clockwise. Neighbouring steps of equal height leave a repeated vertex,
    // which the searches have to bear.
    ShiftRegion region{.polygon = {{-1, -1}}, .width = 0.5, .aspect = 1};
    for (int i = 0; i < 4; ++i) {
      const double x = -1 + i * 0.5;
      // The cast yields 1 to 4, so the tops lie at -0.5, 0, 0.5 or 1. The lowest step is exactly
      // as high as the picture.
      const double top = -1 + 0.5 * static_cast<int>(Number(1, 5));
      region.polygon.insert(region.polygon.end(), {{x, top}, {x + 0.5, top}});
    }
    region.polygon.push_back({1, -1});
    return region;
  }

  std::vector<Point2> Offsets() {
    // The upper bound is not drawn, so this gives one or two rows, and likewise columns. One by
    // one yields no offsets, which means a single machine.
    const std::int32_t rows = static_cast<int>(Number(1, 3));
    const std::int32_t columns = static_cast<int>(Number(1, 3));
    return TileOffsets({true, rows, columns, Number(0, 0.4), Number(0, 0.4)}, 1);
  }

  // Braces evaluate from left to right, so x takes the first draw and y the second on any
  // compiler.
  Point2 Target() { return {Number(-2, 2), Number(-2, 2)}; }

 private:
  double Number(double from, double to) {
    return std::uniform_real_distribution<double>(from, to)(random_);
  }

  std::mt19937 random_{20};
};

TEST(NearestFittingShift, AgreesWithTryingEveryPair) {
  RandomRegions random;
  int found = 0;
  for (int i = 0; i < 400; ++i) {
    SCOPED_TRACE(i);
    const bool stairs = i % 4 == 0;
    const ShiftRegion region = stairs ? random.Stairs() : random.Star();
    // The stairs go without offsets, since a rig would spoil the exact fit of the picture in its
    // slot.
    const std::vector<Point2> offsets = stairs ? std::vector<Point2>{} : random.Offsets();
    const Footprint footprint = PictureFootprint(region, offsets);
    const Point2 target = random.Target();
    const auto plain = EveryPairSearch(region, footprint, target);
    const auto pruned = NearestFittingShift(region, footprint, target);
    // Both searches must first agree on whether a shift exists; the values below are read only if
    // it does.
    ASSERT_EQ(pruned.has_value(), plain.has_value());
    if (!plain) continue;
    ++found;
    ASSERT_NEAR(pruned->x, plain->shift.x, 1e-12);
    ASSERT_NEAR(pruned->y, plain->shift.y, 1e-12);
  }
  // Guards against a run in which hardly any region admits a picture and the comparison above
  // proves little.
  EXPECT_GT(found, 200);
}

TEST(MoveShiftIntoRegion, GoesToTheNearestLimit) {
  struct Case {
    const char* name;
    ShiftRegion region;
    Point2 target, moved;
  };
  // From (0.3, 0.2) the way down to -0.25 is 0.45 and the way left to -0.25 is 0.55, so the
  // picture goes down. From (0.1, 2) the upper arm is nearer: its highest place is 1 - 0.25 =
  // 0.75, with x at most -0.25.
  const Case cases[] = {
      {"fits", SquareRegion(), {0.3, -0.2}, {0.3, -0.2}},
      {"beside a square", SquareRegion(), {2, 0}, {0.5, 0}},
      {"off its corner", SquareRegion(), {2, -3}, {0.5, -0.5}},
      {"in the missing quarter", LRegion(), {0.3, 0.2}, {0.3, -0.25}},
      {"far above the missing quarter", LRegion(), {0.1, 2}, {-0.25, 0.75}},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.name);
    const Footprint picture = PictureFootprint(c.region);
    const auto moved = MoveShiftIntoRegion(c.region, picture, c.target);
    ASSERT_TRUE(moved);
    EXPECT_NEAR(moved->x, c.moved.x, 1e-7);
    EXPECT_NEAR(moved->y, c.moved.y, 1e-7);
    EXPECT_TRUE(FootprintFitsRegion(c.region, picture, *moved));
  }
}

// Testing every intersection of this outline's limits would take minutes.
TEST(MoveShiftIntoRegion, EndsSoonInAnOutlineThatCrossesItselfOverAndOver) {
  ShiftRegion region{.polygon = {}, .width = 0.1, .aspect = 1};
  // The remainders repeat after 35 points, so the thousand edges run over the same few lines again
  // and again.
  for (int i = 0; i < 1000; ++i) region.polygon.push_back({i % 7 * 0.3 - 0.9, i % 5 * 0.4 - 0.8});
  const Point2 offsets[] = {{0.05, 0.05}, {-0.05, 0.05}, {0.05, -0.05}, {-0.05, -0.05}};
  const Footprint picture = PictureFootprint(region, offsets);
  const auto moved = MoveShiftIntoRegion(region, picture, {0.9, 0.4});
  // Finding nothing is accepted here; a shift that is returned still has to fit.
  EXPECT_TRUE(!moved || FootprintFitsRegion(region, picture, *moved));
}

TEST(ShiftSearches, FindNothingWhereNothingFits) {
  // The outline runs out and back along one line, so it has vertices and edges but no area.
  const ShiftRegion flat{.polygon = {{0, 0}, {1, 0}, {2, 0}, {1, 0}}, .width = 0.1};
  ShiftRegion small = LRegion();
  small.width = 3;
  for (const ShiftRegion& region : {flat, small, SquareRegion(0.3)}) {
    const Footprint picture = PictureFootprint(region);
    EXPECT_FALSE(NearestFittingShift(region, picture, {1, 1}));
    EXPECT_FALSE(MoveShiftIntoRegion(region, picture, {1, 1}));
    EXPECT_FALSE(ApproachShiftAlongAxis(region, picture, ShiftAxis::kHorizontal, 1, 0));
  }
}

TEST(ShiftSearches, NeverAnswerWithWhatIsNoNumber) {
  const Footprint picture = PictureFootprint(LRegion());
  EXPECT_FALSE(MoveShiftIntoRegion(LRegion(), picture, {kNaN, 0}));
  EXPECT_FALSE(ApproachShiftAlongAxis(LRegion(), picture, ShiftAxis::kVertical, kNaN, 0));
  // A single bad vertex is enough to make the nearest search give up. The other search may still
  // answer, but its answer has to be finite.
  for (std::size_t i = 0; i < LRegion().polygon.size(); ++i) {
    ShiftRegion broken = LRegion();
    broken.polygon[i].x = kNaN;
    EXPECT_FALSE(NearestFittingShift(broken, picture, {1, 1}));
    const Point2 moved = MoveShiftIntoRegion(broken, picture, {1, 1}).value_or(Point2{});
    EXPECT_TRUE(std::isfinite(moved.x) && std::isfinite(moved.y)) << i;
  }
}

TEST(ApproachShiftAlongAxis, ReachesAsFarAsAnyShiftDoes) {
  struct Case {
    const char* name;
    ShiftRegion region;
    ShiftAxis edited;
    double target, other;
    Point2 reached;
  };
  const ShiftRegion diamond{.polygon = {{1, 0}, {0, 1}, {-1, 0}, {0, -1}}, .width = 0.5};
  // The edited axis goes as far as the region allows, and the other moves just as far as that
  // requires. In the diamond a shift of 0.5 up needs x = 0, so 0.4 gives way completely; in the
  // square 0.2 can stay.
  const Case cases[] = {
      {"the other one stays", SquareRegion(), ShiftAxis::kHorizontal, 3, 0.2, {0.5, 0.2}},
      {"the other one gives way", diamond, ShiftAxis::kVertical, 3, 0.4, {0, 0.5}},
      {"within reach", SquareRegion(), ShiftAxis::kVertical, -0.25, 0.1, {0.1, -0.25}},
      {"around the missing quarter", LRegion(), ShiftAxis::kHorizontal, 3, 0.7, {0.75, -0.25}},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.name);
    const Footprint picture = PictureFootprint(c.region);
    const auto reached = ApproachShiftAlongAxis(c.region, picture, c.edited, c.target, c.other);
    ASSERT_TRUE(reached);
    EXPECT_NEAR(reached->x, c.reached.x, 1e-5);
    EXPECT_NEAR(reached->y, c.reached.y, 1e-5);
    EXPECT_TRUE(FootprintFitsRegion(c.region, picture, *reached));
  }
  // A target that fits is returned exactly, not as a bisected value just short of it.
  EXPECT_EQ(BisectAxisTowardTarget(SquareRegion(), PictureFootprint(SquareRegion()),
                                   ShiftAxis::kHorizontal, 0.3, 0, 0),
            0.3);
}

TEST(ShiftRegionIntersection, IsWhatEveryCopyHolds) {
  const std::vector<Point2> apart = {{-0.5, 0}, {0.5, 0}}, too_far = {{-1.1, 0}, {1.1, 0}};
  // Two copies of the 2 x 2 square, 1 apart, share a strip 1 wide and 2 high.
  EXPECT_NEAR(SignedArea(ShiftRegionIntersection(SquareRegion(), apart)), 2, 1e-12);
  EXPECT_TRUE(ShiftRegionIntersection(SquareRegion(), too_far).empty());
  // The copies of the L do overlap, yet a concave region gives an empty result. Empty therefore
  // does not prove that no shift fits.
  EXPECT_TRUE(ShiftRegionIntersection(LRegion(), apart).empty());
  EXPECT_EQ(ShiftRegionIntersection(SquareRegion(), {}), SquareRegion().polygon);
}

}  // namespace
}  // namespace kavel
