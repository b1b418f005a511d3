// The throw-ratio gauge of the viewport: its layout under the user's preferences, and when it may
// change a projector's ratio. Any thread.
#pragma once

#include <vector>

#include "engine/display/gauge_layout.h"
#include "host/values/container.h"

namespace kavel {

// With the gauge's preferences and the host's font.
TrGaugeCache LayoutTrGauge(const std::vector<LensThrowWindow>& windows, const GaugeView& view);

// True in the width and the distance mode.
bool ViewportTrEditable(const host::BaseContainer& data);
// Whether the gauge is editable and `throw_ratio` is a usable ratio other than the stored one.
bool GaugeTrChangeApplies(const host::BaseContainer& data, double throw_ratio);

}  // namespace kavel
