// What follows when the user has edited a parameter of a projector. Main thread.
#pragma once

#include <cstdint>

#include "plugin/projector/placement/placement.h"

namespace kavel {

// The new value is stored already. `id` is 0 when the host does not say which parameter it was.
void FollowUpEdit(const Placement& placement, RecordCache& cache, Upkeep& upkeep, std::int32_t id);

// The same after the whole container was changed. `before` holds the parameters from before the
// change, with the effective frame choice, or is null.
void FollowUpReconfiguration(const Placement& placement, RecordCache& cache,
                             const host::BaseContainer* before);

}  // namespace kavel
