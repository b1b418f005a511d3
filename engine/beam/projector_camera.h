// The projector as a camera: its intrinsics, and the window that it sees. Uses the projection frame
// and ignores ProjectionParams::screen_width. Pure functions; thread-safe.
#pragma once

#include "engine/beam/projection.h"

namespace kavel {

struct CameraIntrinsics {
  double focal_mm = 0;
  double sensor_mm = 36;
  double offset_x_widths = 0;
  double offset_y_heights = 0;
};

// Edges and half extents as tangents (x / depth, y / depth): x to the right, y up.
struct ImageWindow {
  double x0 = 0;
  double x1 = 0;
  double y0 = 0;
  double y1 = 0;
  double tan_half_h = 0;
  double tan_half_v = 0;
};

// Returns a camera with a 36 mm film width that sees exactly what the projector lights.
CameraIntrinsics ProjectorCameraIntrinsics(const ProjectionParams& params);

// Returns a culling window, centred on the axis, that contains the camera's shifted picture plus
// `margin` (a fraction of the picture size).
ImageWindow CameraCullWindow(const CameraIntrinsics& camera, double aspect, double margin = 0.02);

}  // namespace kavel
