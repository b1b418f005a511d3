// The drags that change a projector's picture while it stays where it is. Each starts from the
// parameters as they are. Main thread.
#pragma once

#include <memory>

#include "engine/display/gauge_layout.h"
#include "plugin/projector/view/drag.h"

namespace kavel {

// Sideways, at the same distance, in whole centimetres; in millimetres with Shift.
std::unique_ptr<Drag> BeginWidthDrag(const host::BaseContainer& data);
// Sideways; in steps of 45 degrees with Shift.
std::unique_ptr<Drag> BeginBankDrag(const host::BaseContainer& data);
// In the inset of the dock.
std::unique_ptr<Drag> BeginShiftDrag(const host::BaseContainer& data, double pixels_per_width);
// Along the gauge, which must outlive the drag. A press on a bar first mounts its lens.
std::unique_ptr<Drag> BeginRatioDrag(const Placement& placement, RecordCache& cache,
                                     const TrGaugeCache& gauge, Point2 pointer);

// Stores the shift nearest to `wanted` that every machine can reach, or else `fallback`.
void StoreReachableShift(host::BaseContainer& data, RecordCache& cache, Point2 wanted,
                         Point2 fallback);

}  // namespace kavel
