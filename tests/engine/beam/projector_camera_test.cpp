#include "engine/beam/projector_camera.h"

#include <numbers>

#include "tests/engine/beam/near.h"

namespace kavel {
namespace {

std::vector<double> Numbers(const ImageWindow& w) {
  return {w.x0, w.x1, w.y0, w.y1, w.tan_half_h, w.tan_half_v};
}

TEST(ProjectorCamera, IntrinsicsFollowTheLens) {
  const auto numbers = [](const ProjectionParams& params) {
    const CameraIntrinsics c = ProjectorCameraIntrinsics(params);
    return std::vector{c.focal_mm, c.sensor_mm, c.offset_x_widths, c.offset_y_heights};
  };
  EXPECT_TRUE(NearAll(numbers({.shift_h = 0.1, .shift_v = 0.2}), {36, 36, 0.1, 0.2}));
  EXPECT_TRUE(NearAll(numbers({.throw_ratio = 1.5, .aspect = 0.5, .shift_h = 0.1, .shift_v = 0.2}),
                      {54, 36, 0.1, 0.4}));
}

TEST(ProjectorCamera, WindowsAreTangents) {
  const ProjectionParams params = {
      .throw_ratio = 2, .aspect = 0.5, .shift_h = 0.1, .shift_v = -0.2};
  EXPECT_TRUE(
      NearAll(Numbers(ProjectorImageWindow(params)), {-0.2, 0.3, -0.225, 0.025, 0.25, 0.125}));
  EXPECT_TRUE(NearAll(Numbers(ProjectorImageWindow({})), {-0.5, 0.5, -0.5, 0.5, 0.5, 0.5}));

  // Width / depth is 0.5; the window extends 0.62 widths and 0.92 heights to each side.
  EXPECT_TRUE(NearAll(Numbers(CameraCullWindow(ProjectorCameraIntrinsics(params), 0.5)),
                      {-0.31, 0.31, -0.23, 0.23, 0.31, 0.23}));
  EXPECT_NEAR(CameraCullWindow({}, 1, 0).x1, 18e6, 1);
}

TEST(ProjectorCamera, SlideMappingPutsTheWindowOnTheUnitSquare) {
  const SlideMapping plain = ProjectorSlideMapping({.throw_ratio = 1.5, .aspect = 0.5625});
  EXPECT_TRUE(NearAll({plain.norm_u, plain.centre_u, plain.norm_v, plain.centre_v},
                      {2.0 / 3, 0.5, 0.375, 0.5}));

  const ProjectionParams shifted = {
      .throw_ratio = 2, .aspect = 0.5, .shift_h = 0.1, .shift_v = -0.2};
  const SlideMapping map = ProjectorSlideMapping(shifted);
  const ImageWindow window = ProjectorImageWindow(shifted);
  EXPECT_TRUE(
      NearAll({map.centre_u + window.x0 / map.norm_u, map.centre_u + window.x1 / map.norm_u,
               map.centre_v + window.y0 / map.norm_v, map.centre_v + window.y1 / map.norm_v},
              {0, 1, 0, 1}));
}

TEST(ProjectorCamera, SolidAngleOfACubeFaceIsASixthOfTheSphere) {
  const double sixth = 2 * std::numbers::pi / 3;
  EXPECT_NEAR(RectangleSolidAngle({.x0 = -1, .x1 = 1, .y0 = -1, .y1 = 1}), sixth, 1e-12);
  EXPECT_NEAR(RectangleSolidAngle({.x0 = 1, .x1 = -1, .y0 = -1, .y1 = 1}), sixth, 1e-12);
}

}  // namespace
}  // namespace kavel
