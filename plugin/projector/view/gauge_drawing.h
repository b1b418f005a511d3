// Draws the throw-ratio gauge, and leaves the view in screen space. Main thread.
#pragma once

#include <cstdint>

#include "engine/display/gauge_layout.h"
#include "host/viewport/view.h"

namespace kavel {

// The layout must be valid.
void DrawTrGauge(host::BaseDraw& view, const TrGaugeCache& gauge, std::int32_t mounted_lens);

}  // namespace kavel
