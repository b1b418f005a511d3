// The colours of the luma map's scale. Safe on any thread.
#pragma once

#include "engine/pictures/colour_ramp.h"

namespace kavel {

struct LumaMapSettings {
  std::vector<Rgb> colour_table;  // 256 evenly spaced colours of the map's gradient
};

// The colour at `t`, from 0 to 1 over the range on display and limited to it; grey without a table.
Rgb LumaScaleColour(const LumaMapSettings& settings, double t);

}  // namespace kavel
