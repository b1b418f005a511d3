// What the optics update does for a stacked rig: holds its gap and its lens shift within the lens's
// reach, and describes it. Any thread. A `record` is the projector's loaded record, or null.
// Centimetres.
#pragma once

#include "plugin/projector/parameters/rig_settings.h"

namespace kavel {

// The shift that one machine would need in the place of the lowest: the user's own.
Point2 ShiftOfOneMachine(const host::BaseContainer& data);

// What the limits of a lens may take from a rig: both its picture's place and its gap.
struct RigRequest {
  Point2 shift;  // of one machine
  double gap = 0;
  bool gap_held = false;
};
RigRequest ReadRigRequest(const host::BaseContainer& data);
// For the next optics update, which then limits the rig by the lens that is mounted by now.
void RestoreRigRequest(host::BaseContainer& data, const RigRequest& asked);

// The part of the shift that makes up for the rig's applied origin is a length. Keeps it while the
// picture's width changes. Returns whether that changed the shift.
bool ScaleRigShift(host::BaseContainer& data, double width);

// Returns whether it changed the gap between columns, which makes `rig` stale.
bool ClampStackGap(host::BaseContainer& data, const ProjectorSettings* record,
                   const RigSettings& rig, double width);
// Also stores whether the rig fits.
void ClampStoredShift(host::BaseContainer& data, const ProjectorSettings* record,
                      const RigSettings& rig, double width);

// Both, with the mounted lens. The gap gives way first, so that the picture moves as little as
// possible. Returns the rig that is left.
RigSettings HoldRigWithinLens(host::BaseContainer& data, const ProjectorSettings* record,
                              const RigSettings& rig, double width);

// What ClampStoredShift stored; worked out anew for a projector that it has not seen.
bool RigFits(const host::BaseContainer& data, const RigSettings& rig, const ShiftRegion& region);

// Writes the sentences on layout, light and load, and the lines of the machines.
void WriteRigTexts(host::BaseContainer& data, const ProjectorSettings* record,
                   const RigSettings& rig);

}  // namespace kavel
