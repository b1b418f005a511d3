/*
 * Checks the projector's image window, given as tangents, the mapping that puts this window on the
 * unit square, and the solid angle of a rectangle. Expected values are worked out by hand. NearAll
 * compares lists, so results are flattened in a fixed order first.
 */
#include "calculations/beam/picture_window.h"

#include <numbers>

#include "tests/engine/beam/near.h"

namespace kavel {
namespace {

TEST(PictureWindow, HoldsTangents) {
  const auto numbers = [](const ProjectionParams& params) {
    const ImageWindow w = ProjectorImageWindow(params);
    return std::vector{w.x0, w.x1, w.y0, w.y1, w.tan_half_h, w.tan_half_v};
  };
  // The window is 1 / 2 = 0.5 wide and 0.5 * 0.5 = 0.25 high. The shifts move its centre by 0.1 *
  // 0.5 = 0.05 and -0.2 * 0.5 = -0.1; the half tangents stay unshifted.
  EXPECT_TRUE(NearAll(numbers({.throw_ratio = 2, .aspect = 0.5, .shift_h = 0.1, .shift_v = -0.2}),
                      {-0.2, 0.3, -0.225, 0.025, 0.25, 0.125}));
  EXPECT_TRUE(NearAll(numbers({}), {-0.5, 0.5, -0.5, 0.5, 0.5, 0.5}));
}

TEST(PictureWindow, SlideMappingPutsTheWindowOnTheUnitSquare) {
  const SlideMapping plain = ProjectorSlideMapping({.throw_ratio = 1.5, .aspect = 0.5625});
  EXPECT_TRUE(NearAll({plain.norm_u, plain.centre_u, plain.norm_v, plain.centre_v},
                      {2.0 / 3, 0.5, 0.375, 0.5}));

  const ProjectionParams shifted = {
      .throw_ratio = 2, .aspect = 0.5, .shift_h = 0.1, .shift_v = -0.2};
  const SlideMapping map = ProjectorSlideMapping(shifted);
  const ImageWindow window = ProjectorImageWindow(shifted);
  // For the left edge this is 0.4 - 0.2 / 0.5 = 0.
  EXPECT_TRUE(
      NearAll({map.centre_u + window.x0 / map.norm_u, map.centre_u + window.x1 / map.norm_u,
               map.centre_v + window.y0 / map.norm_v, map.centre_v + window.y1 / map.norm_v},
              {0, 1, 0, 1}));
}

TEST(PictureWindow, SolidAngleOfACubeFaceIsASixthOfTheSphere) {
  const double sixth = 2 * std::numbers::pi / 3;
  EXPECT_NEAR(RectangleSolidAngle({.x0 = -1, .x1 = 1, .y0 = -1, .y1 = 1}), sixth, 1e-12);
  // Swapped edges must not make the angle negative.
  EXPECT_NEAR(RectangleSolidAngle({.x0 = 1, .x1 = -1, .y0 = -1, .y1 = 1}), sixth, 1e-12);
}

}  // namespace
}  // namespace kavel
