// A projector's picture as seen from the lens: its window of tangents, the mapping from a direction
// to the slide, and the solid angle. Uses the projection frame and ignores
// ProjectionParams::screen_width. Pure functions; thread-safe.
#pragma once

#include "engine/beam/projector_camera.h"

namespace kavel {

ImageWindow ProjectorImageWindow(const ProjectionParams& params);

// Tangents (tx, ty) map to the slide at (centre_u + tx / norm_u, centre_v + ty / norm_v). The
// slide's bottom left corner is (0, 0) and its top right corner (1, 1).
struct SlideMapping {
  double norm_u = 0;
  double centre_u = 0;
  double norm_v = 0;
  double centre_v = 0;
};

SlideMapping ProjectorSlideMapping(const ProjectionParams& params);

// Returns the window's solid angle at the lens, in steradians. Its edges may be in either order.
double RectangleSolidAngle(const ImageWindow& window);

}  // namespace kavel
