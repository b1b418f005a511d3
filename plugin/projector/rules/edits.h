// Turns a value that the user typed into consistent parameters. Main thread. Centimetres.
#pragma once

#include "engine/display/gadget_data.h"
#include "engine/placement/lens_shift.h"
#include "plugin/projector/placement/placement.h"

namespace kavel {

// Applies the input of the block's mode, which must be stored already. Returns whether a parameter
// changed.
bool ApplyCalcBlockEdit(const Placement& placement, RecordCache& cache, const CalcBlockData& block);

// Asks for a picture width at the present distance to the target. Returns whether it was applied.
bool ApplyScreenWidthEdit(const Placement& placement, RecordCache& cache, double width);
// The same from outside the object, with the optics update that follows. False for anything but a
// projector.
bool ApplyManagerEdit(host::BaseObject* object, double width);

// Holds the parameters within the model's limits and solves the optics for them. Any thread that
// may use the object.
void RefreshOptics(const Placement& placement, RecordCache& cache);
// What follows every edit: centres the rig, then refreshes the optics.
void UpdateOpticsAfterEdit(const Placement& placement, RecordCache& cache);

void RefreshStackTileOffsets(RecordCache& cache, const host::BaseContainer& data);
// The shift of a stack after one component was set to `requested`: the other one gives way first,
// then the edited one stops at the limit. Needs fresh tile offsets.
Point2 ClampShiftAxisFollow(const RecordCache& cache, ShiftAxis edited, Point2 shift,
                            double requested);

}  // namespace kavel
