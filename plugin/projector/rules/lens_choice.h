// Keeps a catalogue projector's lens and its throw ratio in step. Any thread that may use the
// object.
#pragma once

#include "plugin/projector/placement/placement.h"

namespace kavel {

// When the optical axis is restored after a lens switch.
enum class AxisKeeping { kAtNextBuild, kNow };

// Mounts a lens that covers the throw ratio, unless the lens is locked, and stores how many do.
// Returns whether the lens changed; the cache then holds the new record.
bool ReselectLensForThrowRatio(const Placement& placement, RecordCache& cache, AxisKeeping keeping);

// The same after an optics update, which may have found a width that only another of the model's
// lenses gives at the target. Updates the optics again if the lens changed.
void ReselectLensForSolvedWidth(const Placement& placement, RecordCache& cache,
                                AxisKeeping keeping);

// Solves the optics of an aimed projector for its new lens, so that the picture stays on the
// target.
void ResyncAfterLensChange(const Placement& placement, const ProjectorSettings* record);

}  // namespace kavel
