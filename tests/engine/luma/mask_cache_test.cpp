#include "engine/luma/mask_cache.h"

#include <gtest/gtest.h>

#include "tests/engine/luma/beams.h"

namespace kavel {
namespace {

TEST(MaskCache, AFineMeshLargerThanTheBeamShadowsAllOfThePicture) {
  // Upright strips of 0.1 mm, so that many runs of them fit into one texel.
  constexpr double kStrip = 0.0001;
  constexpr int kStrips = 30'001;
  std::vector<ShadowTriangle> triangles;
  BoundingBox bounds;
  for (int i = 0; i < kStrips; ++i) {
    const double left = -1.5 + kStrip * i;
    const double right = -1.5 + kStrip * (i + 1);
    triangles.push_back({{{{left, 4, -1}, {right, 4, -1}, {right, 4, 1}}}});
    triangles.push_back({{{{left, 4, -1}, {right, 4, 1}, {left, 4, 1}}}});
    for (const Vector3D& vertex : triangles.back().vertices) bounds.Add(vertex);
  }

  LumaBeamSet set = {{MakeLumaBeam(TestSource())}};
  const ProjectorKey projectors[] = {&set};
  const Occluder occluders[] = {{.bounds = bounds, .triangles = triangles}};
  ShadowMaskCache masks(SerialLoop);
  // At this resolution the centres of the outermost lit texels lie outside the picture.
  ASSERT_EQ(masks.Update(set, projectors, occluders, 8), 1);
  for (const double x : {-1.99, -1.0, 0.0, 1.0, 1.99}) {
    EXPECT_GT(LumaLuxAtPoint(set, {x / 4, 2, 0}), 0) << x;
    EXPECT_EQ(LumaLuxAtPoint(set, {x, 8, 0}), 0) << x;
  }
}

}  // namespace
}  // namespace kavel
