// Fills the throw-ratio scale of the attribute manager. Pure functions; thread-safe.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/display/gadget_data.h"
#include "engine/optics/gauge.h"

namespace kavel {

// Sets the ratio, the axis and the bands of `scale`, and returns for each band the index of its
// window. A `max_entries` outside 1..kMaxBands counts as kMaxBands.
std::vector<std::int32_t> FillTrScaleWindows(const std::vector<LensThrowWindow>& windows,
                                             GaugeRequest request, TrScaleData& scale);

// The caption of the scale: the lens's reference, else its 3D model's name, else its label.
std::string TrScaleLensName(const LensRow& lens);

// The colour of the middle of a range of throw ratios.
Rgb ThrowRangeColour(double tr_min, double tr_max);

}  // namespace kavel
