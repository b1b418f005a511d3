/*
 * Checks how a shadow ray is set up between two points and which hits along it count as blocking.
 */
#include "engine/beam/shadow_ray.h"

#include <limits>

#include "tests/engine/beam/near.h"

namespace kavel {
namespace {

TEST(ShadowRay, LeavesOutBothEnds) {
  const ShadowRay ray = MakeShadowRay({}, {0, 0, 10}, 1e-6);
  EXPECT_TRUE(ray.test);
  EXPECT_TRUE(Near(ray.origin, {0, 0, 0.01}));
  EXPECT_EQ(ray.direction, (Vector3D{0, 0, 1}));
  // 0.01 is cut from each end, and the limit is measured from the moved origin: 10 - 0.02.
  EXPECT_TRUE(NearAll({ray.length, ray.max_hit_distance}, {10, 9.98}));
  EXPECT_TRUE(ShadowRayBlockedAt(ray, 9.97));
  EXPECT_FALSE(ShadowRayBlockedAt(ray, ray.max_hit_distance));

  const double nan = std::numeric_limits<double>::quiet_NaN();
  // Ends at no distance, at just the minimum distance and at NaN give a ray that reports no block,
  // whatever the hit.
  const Vector3D ends[] = {{}, {0, 0, 1e-6}, {0, 0, nan}};
  for (const Vector3D& end : ends) {
    const ShadowRay none = MakeShadowRay({}, end, 1e-6);
    EXPECT_FALSE(none.test) << end.z;
    EXPECT_FALSE(ShadowRayBlockedAt(none, -1)) << end.z;
  }
}

TEST(ShadowRay, EmitterAndItsSlideCastNoShadow) {
  // The gate flag decides which other flag matters: a gate is exempt on the slide face, anything
  // else when it belongs to the emitter.
  EXPECT_FALSE(CastsShadow({.is_gate = true, .on_slide_face = true}));
  EXPECT_TRUE(CastsShadow({.of_emitter = true, .is_gate = true}));
  EXPECT_FALSE(CastsShadow({.of_emitter = true}));
  EXPECT_TRUE(CastsShadow({.on_slide_face = true}));
}

TEST(ShadowRay, HitBlocksOnlyClearlyBeforeTheTarget) {
  const struct {
    double hit, target;
    // The gap must be clear, 0.02 but not 0.005 before a target at 0.3. Negative hits and one at
    // 1e9 do not block.
    bool blocks;
  } cases[] = {{0.97, 1, true},   {0.99, 1, false}, {0.28, 0.3, true}, {0.295, 0.3, false},
               {1e9, 5e9, false}, {-1, 0, false},   {-5, -1, false}};
  for (const auto& [hit, target, blocks] : cases) {
    EXPECT_EQ(HitBeforeTarget(hit, target), blocks) << hit << " " << target;
  }
}

}  // namespace
}  // namespace kavel
