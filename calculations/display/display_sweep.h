// Level L8 in bulk, and the luma map's two results that single cases share with it. Main thread.
#pragma once

#include "engine/base/json.h"

namespace kavel {

// The default gradient at `t`, directly ("rgb") and through its colour table ("rgb_lut"). Throws
// std::runtime_error if the host cannot evaluate it.
Json SampleDefaultLumaGradient(double t);
// [lo, hi]
Json LumaRangeToJson(bool auto_range, double peak_lux, double min_lux, double max_lux);

// Every calculation of the level, over fixed grids of inputs and over the installed catalogue.
// Throws std::runtime_error if there is no catalogue.
Json DisplayDbScan();

}  // namespace kavel
