// How much of a document's surfaces its projectors light. Main thread.
#pragma once

#include "calculations/beam/lit_area.h"
#include "plugin/illuminance/lux_measure.h"

namespace kavel {

// In square metres; 0 for a null document. Overlapping beams count once, and shadows are estimated
// from samples with the rays of `context`. Projectors, Sondes and gate boxes are no lit surfaces.
LitArea ComputeLitArea(LuxMeasure& context, const host::BaseDocument* document);

}  // namespace kavel
