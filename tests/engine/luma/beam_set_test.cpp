/*
 * Lights single points with the beam of TestSource and checks the illuminance against worked
 * numbers, the photometry code and shadow masks. The Shadows fixture draws triangles into a mask
 * as depths seen from the lens. Its beam set points to that same mask, so IsLit sees whatever Draw
 * has left there.
 */
#include "engine/luma/beam_set.h"

#include <gtest/gtest.h>

#include <limits>
#include <random>

#include "tests/engine/luma/beams.h"

namespace kavel {
namespace {

TEST(LumaBeams, APointSourceFallsOffWithTheSquareOfTheDepth) {
  // 8000 lumens on 4 x 2 m give 1000 lux at 8 m; at 16 m the picture has four times the area,
  // hence 250. A point 1e-7 m from the lens counts as dark.
  const LumaBeamSet set = {{MakeLumaBeam(TestSource())}};
  EXPECT_DOUBLE_EQ(LumaLuxAtPoint(set, {0, 8, 0}), 1000);
  EXPECT_DOUBLE_EQ(LumaLuxAtPoint(set, {0, 16, 0}), 250);
  EXPECT_DOUBLE_EQ(LumaLuxAtPoint(set, {2, 8, -1}), 1000) << "the edge is inside";
  EXPECT_EQ(LumaLuxAtPoint(set, {2.001, 8, 0}), 0);
  EXPECT_EQ(LumaLuxAtPoint(set, {0, 1e-7, 0}), 0);
  EXPECT_EQ(LumaLuxAtPoint(set, {std::numeric_limits<double>::quiet_NaN(), 8, 0}), 0);
}

TEST(LumaBeams, AgreeWithThePhotometryAndNeverCullALitPoint) {
  ProjectorLightSource source = TestSource();
  source.lens_shift_h = 0.3;
  source.lens_shift_v = -0.4;
  source.aperture_width = 0.1;
  std::mt19937 random(1);
  std::uniform_real_distribution<double> coordinate(-4, 10);
  for (const bool shift_base_is_height : {false, true}) {
    source.shift_base_is_height = shift_base_is_height;
    const LumaBeamSet set = {{MakeLumaBeam(source)}};
    int lit = 0;
    for (int i = 0; i < 5000; ++i) {
      const Vector3D point = {coordinate(random), coordinate(random), coordinate(random)};
      const double expected = BeamLuxAndDistance(source, point).value_or(BeamLux()).lux;
      // The tolerance is 0 for an unlit point, which must be exactly dark.
      ASSERT_NEAR(LumaLuxAtPoint(set, point), expected, 1e-9 * expected);
      ASSERT_EQ(set.beams[0].MayTouchBox({point, point}), expected > 0);
      lit += expected > 0;
    }
    EXPECT_GT(lit, 20);
  }
  EXPECT_TRUE(MakeLumaBeam(source).MayTouchBox({{-99, 5, -99}, {99, 5, 99}})) << "no corner is lit";
}

TEST(LumaBeams, InvalidBeamsAndIndicesAreSkipped) {
  ProjectorLightSource without_picture = TestSource();
  without_picture.screen_distance = 0;
  const LumaBeam beam = MakeLumaBeam(TestSource());
  const LumaBeamSet set = {{beam, MakeLumaBeam(without_picture), beam}};
  std::vector<std::int32_t> indices = {9};
  // The 9 put in beforehand must be gone, so the call replaces the list.
  BeamsTouchingBox(set, {{-1, 1, -1}, {1, 9, 1}}, indices);
  EXPECT_EQ(indices, (std::vector{0, 2}));
  EXPECT_DOUBLE_EQ(LumaLuxAtPoint(set, {0, 8, 0}), 2000);
  // -1 and 3 are out of range and 1 has no picture, which leaves the beam at 2.
  EXPECT_DOUBLE_EQ(LumaLuxAtPoint(set, {0, 8, 0}, std::vector{-1, 1, 2, 3}), 1000);
}

class Shadows : public testing::Test {
 protected:
  Shadows() { mask_.Reset(64); }

  void Draw(const std::vector<ShadowTriangle>& triangles, std::int32_t skip_tag = -1) {
    RasteriseShadowTriangles(mask_, set_.beams[0], triangles, skip_tag);
  }
  bool IsLit(const Vector3D& point) const { return LumaLuxAtPoint(set_, point) > 0; }

  ShadowMask mask_;
  LumaBeamSet set_ = {{MakeLumaBeam(TestSource())}, {&mask_}};
};

TEST_F(Shadows, APlateCoversItsTexelsWithoutACrackAndDoesNotShadowItself) {
  // Half of the mask's 2.5 x 1.25 m at that depth; its diagonal runs through texel centres.
  const Vector3D a = {-0.625, 4, -0.3125}, b = {0.625, 4, -0.3125};
  const Vector3D c = {0.625, 4, 0.3125}, d = {-0.625, 4, 0.3125};
  Draw({{{a, b, c}}, {{a, d, c}}});
  // The exact count shows that no texel along the shared diagonal is missed. At 8 m the plate's
  // edge at 0.625 lands at 1.25, between the next two points. The last two show a margin of 0.08
  // to 0.09 behind the plate that stays lit.
  EXPECT_EQ(std::ranges::count(mask_.depths, 4.0f), 32 * 32);
  EXPECT_FALSE(IsLit({1.24, 8, 0.62}));
  EXPECT_TRUE(IsLit({1.26, 8, 0}));
  EXPECT_TRUE(IsLit({0, 4.08, 0}));
  EXPECT_FALSE(IsLit({0, 4.09, 0}));
}

TEST_F(Shadows, AFloorThatReachesBehindTheLensIsClippedAndKeepsItsDepths) {
  // The ray to z = -0.55 meets the floor at 8 x 0.5 / 0.55 = 7.3 m, before the point; the one to
  // -0.45 would meet it at 8.9 m, beyond it.
  Draw({{{{{-50, -5, -0.5}, {50, -5, -0.5}, {0, 100, -0.5}}}}});
  EXPECT_TRUE(IsLit({0, 8, -0.45}));
  EXPECT_FALSE(IsLit({0, 8, -0.55}));
  EXPECT_TRUE(IsLit({0, 8, 0.5}));
}

TEST_F(Shadows, TrianglesBehindTheLensBrokenOrSkippedDrawNothing) {
  const auto across = [](double x, double depth, std::int32_t tag = -1) {
    return ShadowTriangle{{{{-9, depth, -9}, {x, depth, -9}, {0, depth, 9}}}, tag};
  };
  // In order: behind the lens, too close to it, without area as two corners coincide, with the tag
  // to skip, and two that are not finite.
  Draw({across(9, -1), across(9, 0.01), across(-9, 4), across(9, 4, 3),
        across(std::numeric_limits<double>::quiet_NaN(), 4),
        across(std::numeric_limits<double>::infinity(), 4)},
       3);
  EXPECT_EQ(std::ranges::count(mask_.depths, ShadowMask::kNoOccluder), 64 * 64);
  // Reset(0) still leaves one texel.
  mask_.Reset(0);
  Draw({across(9, 4, 2)}, 3);
  EXPECT_EQ(mask_.depths, std::vector{4.0f});
}

}  // namespace
}  // namespace kavel
