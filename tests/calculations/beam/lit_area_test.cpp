/*
 * Checks the area that projectors light on a mesh. Source() and Floor() set up a lens above a
 * level floor, where the covered part can be reckoned by hand. The tests take first the plain
 * geometry, then a filter that hides points and the caps on its queries, and at last a matrix that
 * cannot be inverted.
 */
#include "calculations/beam/lit_area.h"

#include <gtest/gtest.h>

#include <limits>

namespace kavel {
namespace {

// Lights 2 x 1 m at a distance of 2 m, along -z from a point above the floor z = 0.
ProjectorLightSource Source(double x = 0) {
  // Unshifted and with x = 0, the picture covers x from -1 to 1 and y from -0.5 to 0.5 on the
  // floor.
  ProjectorLightSource source;
  source.cone_world = Matrix4x4::FromBasis({x, 0, 2}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1});
  source.screen_width = 2;
  source.aspect = 0.5;
  source.nominal_distance = source.screen_distance = 2;
  return source;
}

// A square of two triangles around the z axis.
ReceiverMesh Floor(double half, double z = 0) {
  return {{{-half, -half, z}, {half, -half, z}, {half, half, z}, {-half, half, z}},
          {{{0, 1, 2}}, {{0, 2, 3}}}};
}

TEST(LitArea, CountsWhatThePicturesCover) {
  ProjectorLightSource shifted = Source();
  shifted.lens_shift_h = 0.5;
  ProjectorLightSource raised = Source();
  raised.lens_shift_v = 0.5;
  ProjectorLightSource raised_by_heights = raised;
  // Counted in heights, 0.5 is 0.5 m, so the picture ends at y = 1, the floor's edge. In widths it
  // is 1 m, and half falls off.
  raised_by_heights.shift_base_is_height = true;
  ProjectorLightSource dark = Source();
  dark.screen_width = 0;
  // Index -1, a repeated corner and a corner that is not a number add nothing to the area.
  ReceiverMesh broken = Floor(5);
  broken.triangles.push_back({0, 1, 4});
  broken.triangles.push_back({0, -1, 2});
  broken.triangles.push_back({1, 1, 2});
  broken.points.push_back({0, 0, std::numeric_limits<double>::quiet_NaN()});
  broken.triangles.push_back({0, 1, 4});
  struct Case {
    const char* name;
    std::vector<ProjectorLightSource> sources;
    ReceiverMesh floor;
    double area;
  };
  // What is lit twice counts once: the overlapping pictures span x from -1 to 1.5, so 2.5 by 1.
  const Case cases[] = {
      {"whole picture", {Source()}, Floor(5), 2},
      {"part of it", {Source()}, Floor(0.5), 1},
      {"half of it beside the floor", {shifted}, Floor(1), 1},
      {"half of it above the floor", {raised}, Floor(1), 1},
      {"all of it just on the floor", {raised_by_heights}, Floor(1), 2},
      {"two on one place", {Source(), Source()}, Floor(5), 2},
      {"two overlapping", {Source(), Source(0.5)}, Floor(5), 2.5},
      {"behind the lens", {Source()}, Floor(5, 3), 0},
      {"no picture", {dark}, Floor(5), 0},
      {"no source", {}, Floor(5), 0},
      {"triangles that are none", {Source()}, broken, 2},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.name);
    const LitArea lit = ClipLitPolygons(c.sources, {&c.floor, 1});
    EXPECT_NEAR(lit.litArea, c.area, 1e-9);
    EXPECT_FALSE(lit.approximate);
  }
}

TEST(LitArea, LeavesOutWhatIsHidden) {
  const std::vector<ProjectorLightSource> sources = {Source(), Source()};
  const ReceiverMesh floor = Floor(5);
  const auto lit = [&](const LightSourceFilter& is_blocked, const LitAreaLimits& limits = {}) {
    return ClipLitPolygons(sources, {&floor, 1}, is_blocked, limits);
  };
  const auto all = [](auto, const auto&, const Vector3D&) { return true; };
  const auto left = [](auto, const auto&, const Vector3D& p) { return p.x < 0; };
  const auto left_of_first = [](auto index, const auto&, const Vector3D& p) {
    return index == 0 && p.x < 0;
  };
  EXPECT_EQ(lit(all).litArea, 0);
  EXPECT_NEAR(lit(left).litArea, 1, 0.1);
  // The second source still lights what is hidden from the first, so nothing is lost.
  EXPECT_NEAR(lit(left_of_first).litArea, 2, 1e-9);

  int queries = 0;
  // Counts its calls and blocks nothing, as the raised count is not below 0.
  const auto count = [&queries](auto, const auto&, const Vector3D&) { return ++queries < 0; };
  lit(count, {.triangleSampleCap = 4});
  EXPECT_LT(queries, 40);

  for (const LightSourceFilter& is_blocked : {LightSourceFilter(all), LightSourceFilter()}) {
    // With no queries allowed the filter is not heeded: even the one that hides everything leaves
    // the whole 2, marked as approximate.
    const LitArea capped = lit(is_blocked, {.visibilityQueryCap = 0});
    EXPECT_TRUE(capped.approximate);
    EXPECT_NEAR(capped.litArea, 2, 1e-9);
  }
}

TEST(LitArea, ASourceWithoutAnInverseIsAnError) {
  ProjectorLightSource flat = Source();
  // A first axis of zero length makes the matrix singular.
  flat.cone_world = Matrix4x4::FromBasis({}, {}, {0, 1, 0}, {0, 0, 1});
  const ReceiverMesh floor = Floor(1);
  EXPECT_THROW(ClipLitPolygons({&flat, 1}, {&floor, 1}), std::runtime_error);
}

}  // namespace
}  // namespace kavel
