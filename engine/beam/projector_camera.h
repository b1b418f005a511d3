// The projector as a camera: its intrinsics, its picture as a window of tangents (x / depth, y /
// depth), and the mapping from a direction to its slide. Uses the projection frame and ignores
// ProjectionParams::screen_width. Pure functions; thread-safe.
#pragma once

#include "engine/beam/projection.h"

namespace kavel {

struct CameraIntrinsics {
  double focal_mm = 0;
  double sensor_mm = 36;
  double offset_x_widths = 0;
  double offset_y_heights = 0;
};

// Edges and half extents as tangents: x to the right, y up.
struct ImageWindow {
  double x0 = 0;
  double x1 = 0;
  double y0 = 0;
  double y1 = 0;
  double tan_half_h = 0;
  double tan_half_v = 0;
};

// Tangents (tx, ty) map to the slide at (centre_u + tx / norm_u, centre_v + ty / norm_v). The
// slide's bottom left corner is (0, 0) and its top right corner (1, 1).
struct SlideMapping {
  double norm_u = 0;
  double centre_u = 0;
  double norm_v = 0;
  double centre_v = 0;
};

// Returns a camera with a 36 mm film width that sees exactly what the projector lights.
CameraIntrinsics ProjectorCameraIntrinsics(const ProjectionParams& params);

ImageWindow ProjectorImageWindow(const ProjectionParams& params);

// Returns a culling window, centred on the axis, that contains the camera's shifted picture plus
// `margin` (a fraction of the picture size).
ImageWindow CameraCullWindow(const CameraIntrinsics& camera, double aspect, double margin = 0.02);

SlideMapping ProjectorSlideMapping(const ProjectionParams& params);

// Returns the window's solid angle at the lens, in steradians. Its edges may be in either order.
double RectangleSolidAngle(const ImageWindow& window);

}  // namespace kavel
