/*
 * Checks the conversion of a projector's lens into camera terms and the window used to cull what
 * that camera sees.
 */
#include "engine/beam/projector_camera.h"

#include "tests/engine/beam/near.h"

namespace kavel {
namespace {

TEST(ProjectorCamera, IntrinsicsFollowTheLens) {
  const auto numbers = [](const ProjectionParams& params) {
    const CameraIntrinsics c = ProjectorCameraIntrinsics(params);
    return std::vector{c.focal_mm, c.sensor_mm, c.offset_x_widths, c.offset_y_heights};
  };
  // Without a ratio and an aspect both act as 1, so focal length equals sensor width.
  EXPECT_TRUE(NearAll(numbers({.shift_h = 0.1, .shift_v = 0.2}), {36, 36, 0.1, 0.2}));
  // 1.5 * 36 = 54, and a shift of 0.2 widths is 0.4 heights at aspect 0.5.
  EXPECT_TRUE(NearAll(numbers({.throw_ratio = 1.5, .aspect = 0.5, .shift_h = 0.1, .shift_v = 0.2}),
                      {54, 36, 0.1, 0.4}));
}

TEST(ProjectorCamera, CullWindowContainsTheShiftedPicture) {
  const ProjectionParams params = {
      .throw_ratio = 2, .aspect = 0.5, .shift_h = 0.1, .shift_v = -0.2};
  // Width / depth is 0.5; the window extends 0.62 widths and 0.92 heights to each side.
  const ImageWindow w = CameraCullWindow(ProjectorCameraIntrinsics(params), 0.5);
  EXPECT_TRUE(NearAll({w.x0, w.x1, w.y0, w.y1, w.tan_half_h, w.tan_half_v},
                      {-0.31, 0.31, -0.23, 0.23, 0.31, 0.23}));
  EXPECT_NEAR(CameraCullWindow({}, 1, 0).x1, 18e6, 1);
}

}  // namespace
}  // namespace kavel
