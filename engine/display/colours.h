// Colours that stand for numbers: throw ratios, and illuminances on the luma map.
// Safe on any thread.
#pragma once

#include <vector>

#include "engine/pictures/colour_ramp.h"

namespace kavel {

// From blue for 0.3 and less, by the logarithm, to red for 15 and more.
Rgb ThrowRatioSpectralColor(double throw_ratio);

// The colour of a lens's throw ratios: full for the active lens, darker for one in the `second`
// state, darkest for the others, and lifted towards white by `highlight`, from 0 to 1.
Rgb ThrowRatioColourDimmed(bool active, bool second, double lower, double upper, double highlight);

struct ColourStop {
  double t = 0;
  Rgb colour;
};

// The luma map's own gradient.
std::vector<ColourStop> LumaColourStops();

struct LumaMapSettings {
  std::vector<Rgb> colour_table;  // 256 evenly spaced colours of the map's gradient
};

// The colour at `t`, from 0 to 1 over the range on display and limited to it; grey without a table.
Rgb LumaScaleColour(const LumaMapSettings& settings, double t);

struct LumaDisplayLimits {
  double lo = 0;
  double hi = 0;
};

// The illuminances at both ends of the luma map: from `lower` to the custom maximum when that is
// on and above 0, else to the default one; never an empty range.
LumaDisplayLimits LumaDisplayRange(bool custom_on, double custom_maximum, double lower,
                                   double default_maximum);

}  // namespace kavel
