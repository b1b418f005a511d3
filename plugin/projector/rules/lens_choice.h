// Keeps a catalogue projector's lens and its throw ratio in step. Any thread that may use the
// object.
#pragma once

#include "plugin/projector/optics/stack_rules.h"
#include "plugin/projector/placement/placement.h"

namespace kavel {

// When the new lens is moved along the optical axis, so that the body can stay on its stand.
enum class AxisKeeping {
  kAtNextBuild,
  kNow,
  kNever,  // the light leaves from the same point, and the throw distance stays
};

// Mounts a lens that covers the throw ratio, unless the lens is locked, and stores how many do.
// Returns whether the lens changed; the cache then holds the new record.
bool ReselectLensForThrowRatio(const Placement& placement, RecordCache& cache, AxisKeeping keeping);

// The same after an optics update, which may have found a width that only another of the model's
// lenses gives at the target. Updates the optics again if the lens changed.
// `asked` is the rig from before that update, so that only the final lens limits it.
void ReselectLensForSolvedWidth(const Placement& placement, RecordCache& cache, AxisKeeping keeping,
                                const RigRequest& asked);

// Updates the optics and, unless the lens is locked, leaves the projector with a lens that gives
// the solved throw ratio.
void SolveWithFittingLens(const Placement& placement, RecordCache& cache, AxisKeeping keeping);

// Solves the optics of an aimed projector for its new lens, so that the picture stays on the
// target.
void ResyncAfterLensChange(const Placement& placement, const ProjectorSettings* record);

}  // namespace kavel
