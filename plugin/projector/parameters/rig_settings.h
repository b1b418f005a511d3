// The rig that a projector stands for, and the region that its lens shift reaches. Any thread. A
// `record` is the projector's catalogue record, or null.
#pragma once

#include <cstdint>

#include "engine/placement/rig_settings.h"
#include "engine/placement/shift_region.h"
#include "engine/settings/projector_settings.h"
#include "host/values/container.h"

namespace kavel {

// Unit ids leave room for this many columns.
inline constexpr std::int32_t kMaxStackColumns = 64;
inline constexpr std::int32_t kMaxStackUnits = 4096;

RigSettings ReadRigSettings(const host::BaseContainer& data, const ProjectorSettings* record);

// The zone of a custom lens, or the image circle of a loaded record. Otherwise it has no area.
ShiftRegion SlidePolygonForObject(const host::BaseContainer& data, const ProjectorSettings* record);

}  // namespace kavel
