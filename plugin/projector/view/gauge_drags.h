// The drags that move and resize the throw-ratio gauge. They change the preferences, not the
// projector. Main thread.
#pragma once

#include <memory>

#include "engine/display/gauge_layout.h"
#include "plugin/projector/view/drag.h"

namespace kavel {

// `frame` is that of the view in which the gauge was laid out.
std::unique_ptr<Drag> BeginGaugeDrag(const TrGaugeCache& gauge, const ScreenFrame& frame);
// Along the axis the gauge gets longer, across it the bars get thicker.
std::unique_ptr<Drag> BeginGaugeResize(const TrGaugeCache& gauge, const ScreenFrame& frame);

}  // namespace kavel
