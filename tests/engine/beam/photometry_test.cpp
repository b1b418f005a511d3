/*
 * Checks how much light a projector throws on a point and how big its pixels are there. Most cases
 * start from one simple source, change a field and compare with values worked out by hand. A point
 * outside the beam gives no value, which differs from a lit point that receives 0 lux. Sums over
 * several sources build on the same per-point result and add a distance and an input index.
 */
#include "engine/beam/photometry.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>
#include <stdexcept>

namespace kavel {
namespace {

constexpr double kNan = std::numeric_limits<double>::quiet_NaN();

// The picture is 2 by 1 at distance 4, so 1000 lumens over an area of 2 give 500 lux. At depth 2
// it is 1 by 0.5, which gives 2000.
ProjectorLightSource Source(double lumens = 1000) {
  return {.name = "A",
          .screen_width = 2,
          .aspect = 0.5,
          .nominal_distance = 4,
          .screen_distance = 4,
          .lumens = lumens};
}

std::optional<double> Lux(const ProjectorLightSource& source, const Vector3D& point) {
  return BeamLuxAtPoint(source, source.cone_world.Inverse(), point);
}

TEST(Photometry, FluxSpreadsOverThePictureAtThePointsDepth) {
  const ProjectorLightSource source = Source();
  const struct {
    Vector3D point;
    std::optional<double> lux;
  } cases[] = {
      {{0, 0, -4}, 500},
      {{0, 0, -2}, 2000},
      {{0.5, 0.25, -2}, 2000},
      {{0.51, 0, -2}, std::nullopt},
      {{0, 0.26, -2}, std::nullopt},
      {{0, 0, -1e-7}, std::nullopt},
      {{0, 0, 2}, std::nullopt},
      {{kNan, 0, -2}, std::nullopt},
      {{0, 0, kNan}, std::nullopt},
  };
  for (const auto& [point, lux] : cases) {
    EXPECT_EQ(Lux(source, point), lux) << point.x << " " << point.y << " " << point.z;
  }
  ProjectorLightSource open = source;
  open.aperture_width = 0.1;
  // At half the screen distance the width 1 and the height 0.5 each gain 0.05, half of the
  // aperture.
  EXPECT_NEAR(Lux(open, {0, 0, -2}).value(), 1000 / (1.05 * 0.55), 1e-9);
  // A source without flux still covers the point, so the answer is 0 and not an empty optional.
  EXPECT_EQ(Lux(Source(0), {0, 0, -2}), 0);
}

TEST(Photometry, ShiftMovesTheBeamLeftInItsFrameAndUp) {
  ProjectorLightSource source = Source();
  source.lens_shift_h = 0.1;
  // The shift is 0.1 of the width 2, so the picture runs from x = -1.2 to 0.8.
  EXPECT_TRUE(Lux(source, {-1.19, 0, -4}));
  EXPECT_FALSE(Lux(source, {0.81, 0, -4}));

  source = Source();
  source.lens_shift_v = 0.5;  // one unit up if measured in widths, half a unit in heights
  // Measured in widths the picture spans y from 0.5 to 1.5; measured in heights, below, it spans 0
  // to 1.
  EXPECT_TRUE(Lux(source, {0, 1.49, -4}));
  source.shift_base_is_height = true;
  EXPECT_FALSE(Lux(source, {0, 1.01, -4}));
  EXPECT_TRUE(Lux(source, {0, 0.99, -4}));
  source.matrix_width = 0;
  // The point lies on the picture's lower edge, which counts as inside, so it is the zero matrix
  // width that leaves it dark.
  EXPECT_FALSE(Lux(source, {0, 0, -4}));
}

TEST(Photometry, SourceIsFilledFromThePicturesDirections) {
  const ProjectorLightSource source = FillProjectorLightSource(
      "B", {1, 2, 3}, {.forward = {0, 1, 0}, .right = {1, 0, 0}, .up = {0, 0, 1}},
      {.screen_width = 2,
       .aspect = 0.5,
       .throw_ratio = 2,
       .screen_distance = 4,
       .lens_shift_h = 0.5,
       .lumens = 1000});
  // The nominal distance is the throw ratio 2 times the width 2. The shift of half a width puts
  // the centre at x = 2, so the picture covers x from 1 to 3.
  EXPECT_EQ(source.nominal_distance, 4);
  // The shift moves the picture to its own right.
  EXPECT_EQ(Lux(source, {2.9, 6, 3}), 500);
  EXPECT_FALSE(Lux(source, {0.9, 6, 3}));
  const auto beam = BeamLuxAndDistance(source, {2, 6, 3});
  ASSERT_TRUE(beam);
  EXPECT_EQ(beam->lux, 500);
  // The distance is the straight line from the lens, 1 across and 4 forward, not the depth.
  EXPECT_NEAR(beam->distance, std::sqrt(17.0), 1e-12);
  EXPECT_FALSE(BeamLuxAndDistance(source, {2, -6, 3}));
}

TEST(Photometry, SumListsTheBrightestFirst) {
  // At this point the three sources give 300, 500 and 0 lux. The dark one is still listed, and
  // each index refers to the input order, not the sorted one.
  const std::vector<ProjectorLightSource> sources = {Source(600), Source(1000), Source(0)};
  const IlluminanceSum all = SumIlluminanceAtPoint(sources, {0, 0, -4});
  EXPECT_EQ(all.total, 800);
  ASSERT_EQ(all.contributions.size(), 3u);
  EXPECT_EQ(all.contributions[0].index, 1);
  EXPECT_EQ(all.contributions[0].lux, 500);
  EXPECT_EQ(all.contributions[0].distance, 4);
  EXPECT_EQ(all.contributions[1].index, 0);
  EXPECT_EQ(all.contributions[2].lux, 0);

  // A callback that returns true leaves the source out: indices 1 and 2 are dropped and the 300
  // lux of index 0 remain.
  const IlluminanceSum one = SumIlluminanceAtPoint(
      sources, {0, 0, -4}, [](std::int64_t index, const auto&, const auto&) { return index > 0; });
  EXPECT_EQ(one.total, 300);
  EXPECT_EQ(one.contributions.size(), 1u);
}

TEST(Photometry, SumSortsWhateverFluxesItIsGiven) {
  const double infinity = std::numeric_limits<double>::infinity();
  std::vector<ProjectorLightSource> sources;
  for (int i = 0; i < 100; ++i) {
    // Multiples of 6 get infinite flux over an infinite area, which is NaN. A plain "greater than"
    // is no valid order for std::sort once NaN is among the values, so the sorting must handle it.
    sources.push_back(Source(i % 3 == 0 ? infinity : i));
    // So wide that its area overflows to infinity.
    if (i % 2 == 0) sources.back().screen_width = 1e200;
  }
  EXPECT_EQ(SumIlluminanceAtPoint(sources, {0, 0, -4}).contributions.size(), 100u);
}

TEST(Photometry, FlatFrameThrowsUnlessTheSourceLightsNothing) {
  ProjectorLightSource flat = Source();
  // The zero vectors leave the frame without an inverse.
  flat.cone_world = Matrix4x4::FromBasis({}, {}, {0, 1, 0}, {0, 0, 1});
  EXPECT_THROW(BeamLuxAndDistance(flat, {}), std::runtime_error);
  EXPECT_THROW(SumIlluminanceAtPoint({&flat, 1}, {}), std::runtime_error);
  EXPECT_THROW(PixelSizeMmAtPoint(flat, {}, 1920), std::runtime_error);
  // With no usable screen distance the answer is "no light" instead of an exception, so that check
  // has to come before the frame is inverted.
  for (const double none : {0.0, -1.0, kNan}) {
    flat.screen_distance = none;
    EXPECT_FALSE(BeamLuxAndDistance(flat, {}));
    EXPECT_TRUE(SumIlluminanceAtPoint({&flat, 1}, {}).contributions.empty());
  }
}

TEST(Photometry, PixelSizeCountsOnlyDepth) {
  EXPECT_NEAR(PixelSizeMmAtPoint(Source(), {0, 0, -4}, 1920), 2000.0 / 1920, 1e-12);
  // The point is far outside the beam, yet counts by its depth: the picture is 1 m wide there, and
  // 1000 pixels make 1 mm each.
  EXPECT_NEAR(PixelSizeMmAtPoint(Source(), {50, 0, -2}, 1000), 1, 1e-12);
  EXPECT_EQ(PixelSizeMmAtPoint(Source(), {0, 0, 4}, 1920), 0);
  EXPECT_EQ(PixelSizeMmAtPoint(Source(), {0, 0, -4}, 0), 0);
}

TEST(Photometry, ApertureIsTenCentimetresUnlessKnown) {
  // A custom lens never falls back on the database diameter, nor the reverse; each diameter counts
  // only with its own flag.
  EXPECT_EQ(LensApertureWidth(
                {.is_custom = true, .has_db_lens_geometry = true, .db_lens_diameter = 0.07}),
            0.1);
  EXPECT_EQ(LensApertureWidth({.is_custom = true, .custom_diameter = 0.05}), 0.05);
  EXPECT_EQ(LensApertureWidth(
                {.has_db_lens_geometry = true, .custom_diameter = 0.05, .db_lens_diameter = 0.07}),
            0.07);
  EXPECT_EQ(LensApertureWidth({.custom_diameter = 0.05, .db_lens_diameter = 0.07}), 0.1);
}

}  // namespace
}  // namespace kavel
