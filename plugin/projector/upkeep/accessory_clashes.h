// The frame and the accessory that a projector's lens collides with. Any thread.
#pragma once

#include <vector>

#include "engine/settings/projector_settings.h"
#include "host/values/container.h"

namespace kavel {

// Those of the record's clashes that the parameters still choose. `record` may be null or stale.
std::vector<ClashingAccessory> SelectedAccessories(const host::BaseContainer& data,
                                                   const ProjectorSettings* record);

}  // namespace kavel
