// The luma map in renders. The video post itself is made through the host, by its id.
#pragma once

#include <span>

#include "engine/pictures/colour_ramp.h"

namespace kavel {

struct LumaShading {
  bool show_unlit = false;
  bool linear = false;
  double range_min = 0;
  double span = 1;
  float opacity = 1;
};

// Blends fragments (lux and coverage) over a pixel as a render with the default gradient does.
// Returns false if the pixel is left as it was. Main thread.
bool LumaShadePixel(FloatPixel& pixel, std::span<const ValueSample> fragments,
                    const LumaShading& shading);

}  // namespace kavel
