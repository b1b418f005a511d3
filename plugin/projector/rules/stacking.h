// The rules of a stack of machines and of the custom frame around a body. A `record` is the
// projector's catalogue record, or null. Centimetres.
#pragma once

#include <cstdint>

#include "engine/placement/rig_fit.h"
#include "plugin/projector/parameters/rig_settings.h"
#include "plugin/projector/placement/placement.h"

namespace kavel {

// Makes the custom frame 1.2 times as large as the body.
void FitCustomFrameToBody(host::BaseContainer& data, const ProjectorSettings* record);
// The same for those sides that are smaller than the body of a new model.
void GrowCustomFrameToModel(host::BaseContainer& data, const ProjectorSettings* record);
// Scales a custom projector's frame as its body grew. Returns whether the frame changed.
bool RefitCustomFrame(host::BaseContainer& data);

// The point of the rig that the object's position stands for, also in older documents.
host::Vector StackLegacyAppliedOrigin(const host::BaseContainer& data, const RigSettings& rig);

// Whether every machine reaches the picture with the gap closed.
bool RigHoldsThePicture(const host::BaseContainer& data, const ProjectorSettings* record);
// The largest number of rows or columns, up to the stored one, at which they do.
std::int32_t RefusedStackCount(const host::BaseContainer& data, const ProjectorSettings* record,
                               StackCount count);

// After the user changed the parameter `changed_id` (the switch or a count): takes back as much of
// it as the lens shift cannot serve, and says so. Main thread.
void EnforceStackReach(host::BaseObject& object, std::int32_t changed_id,
                       const ProjectorSettings* record);

// Moves the object to the middle of its rig after the rig changed, and makes up for that with the
// lens shift, so that the bottom machine and the picture stay. Returns whether it moved. Any thread
// that may use the object.
bool ApplyStackOriginChange(const Placement& placement, RecordCache& cache);
// Moves the projector with its target, by a world vector.
void MoveRigBy(const Placement& placement, const host::Vector& move);

}  // namespace kavel
