// Keeps the lens of a catalogue projector in step with the picture that was asked for. Any thread
// that may use the object.
#pragma once

#include "plugin/projector/optics/lens_search.h"
#include "plugin/projector/placement/placement.h"

namespace kavel {

// Mounts the lens for the picture that the parameters ask for, and puts it or the body in its
// place. The next optics update gives the picture. A lock holds the lens, and so does `only`.
void MountBestLens(const Placement& placement, RecordCache& cache, Kept kept,
                   std::int32_t only = 0);
// The same for a lens that the user has put in its place: the body then has another stand.
void MountBestLensOnNewStand(const Placement& placement, RecordCache& cache);

// Updates the optics. If the mounted lens cannot give the solved throw ratio, mounts one that comes
// nearer to the picture. Without one, the picture stops at the end of the mounted lens's range.
void UpdateOpticsAndLens(const Placement& placement, RecordCache& cache, Kept kept);

// Solves the optics of an aimed projector for its new lens, so that the picture stays on the
// target.
void ResyncAfterLensChange(const Placement& placement, const ProjectorSettings* record);

}  // namespace kavel
