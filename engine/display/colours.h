// Colour scales for throw ratios and for illuminance on the luma map. Thread-safe.
#pragma once

#include <vector>

#include "engine/pictures/colour_ramp.h"

namespace kavel {

// A logarithmic scale from blue at 0.3 and below to red at 15 and above.
Rgb ThrowRatioSpectralColor(double throw_ratio);

// Returns the colour of a lens's throw range: full for the active lens, darker with `second`,
// darkest otherwise. `highlight` (0 to 1) blends it towards white.
Rgb ThrowRatioColourDimmed(bool active, bool second, double lower, double upper, double highlight);

struct ColourStop {
  double t = 0;
  Rgb colour;
};

// The luma map's default gradient.
std::vector<ColourStop> LumaColourStops();

struct LumaDisplayLimits {
  double lo = 0;
  double hi = 0;
};

// Returns the luma map's illuminance range: from `lower` to the custom maximum if that is enabled
// and positive, else to the default maximum. The range is never empty.
LumaDisplayLimits LumaDisplayRange(bool custom_on, double custom_maximum, double lower,
                                   double default_maximum);

}  // namespace kavel
