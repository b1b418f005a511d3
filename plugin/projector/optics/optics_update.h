// The optics update: solves a projector's optics and writes every result, text and gadget record
// into its container. Marks nothing dirty. Any thread that may use the object.
#pragma once

#include "engine/optics/solver.h"
#include "engine/settings/projector_settings.h"
#include "host/scene/object.h"

namespace kavel {

// Whether the lens that a projector is built with gives the solved throw ratio.
enum class LensFit { kSettled, kNeedsAnotherLens };

// A null `record` is taken from the object's cache, which is brought up to date; otherwise the
// cache is left alone. `dragging` says that the target is being dragged.
LensFit BuildOpticsSummary(host::BaseObject& object, const ProjectorSettings* record,
                           bool dragging);
// The same, but the picture is bounded by the mounted lens even if that is not locked.
void BuildOpticsSummaryForMountedLens(host::BaseObject& object, const ProjectorSettings* record);

// The part of the update that writes the picture's figures, their texts and the calculation block.
void WriteSolution(host::BaseContainer& data, const OpticsSolution& solution);

// The last two steps of the update, which a new object runs alone. The second brings the object's
// cache up to date.
void UpdateSpecSheet(host::BaseObject& object);
void DescribeStackingRig(host::BaseObject& object);

}  // namespace kavel
