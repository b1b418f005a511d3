// What a projector sees: the camera that stands in for its lens, its picture as a window of
// tangents (x / depth, y / depth), and where a direction falls on its slide. In the projection
// frame; the screen width of ProjectionParams does not count here. Pure functions; safe on any
// thread.
#pragma once

#include "engine/beam/projection.h"

namespace kavel {

struct CameraIntrinsics {
  double focal_mm = 0;
  double sensor_mm = 36;
  double offset_x_widths = 0;
  double offset_y_heights = 0;
};

struct ImageWindow {
  double x0 = 0;
  double x1 = 0;
  double y0 = 0;
  double y1 = 0;
  double tan_half_h = 0;
  double tan_half_v = 0;
};

// Tangents (tx, ty) fall on the slide at (centre_u + tx / norm_u, centre_v + ty / norm_v): (0, 0)
// is its bottom left corner, (1, 1) its top right one.
struct SlideMapping {
  double norm_u = 0;
  double centre_u = 0;
  double norm_v = 0;
  double centre_v = 0;
};

// A camera with a film 36 mm wide that sees exactly what the projector lights.
CameraIntrinsics ProjectorCameraIntrinsics(const ProjectionParams& params);

ImageWindow ProjectorImageWindow(const ProjectionParams& params);

// A window centred on the axis that holds the camera's shifted picture and `margin`, in pictures,
// around it: for leaving out what it cannot see.
ImageWindow CameraCullWindow(const CameraIntrinsics& camera, double aspect, double margin = 0.02);

SlideMapping ProjectorSlideMapping(const ProjectionParams& params);

// Steradians of the window's rectangle as seen from the lens, whatever the order of its edges.
double RectangleSolidAngle(const ImageWindow& window);

}  // namespace kavel
