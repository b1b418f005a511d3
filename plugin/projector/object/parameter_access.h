// The parameters of a projector that are not plain entries of its container: the lens shift in the
// units that the user sees, the gadgets' records, the test card, the name. Main thread.
#pragma once

#include <cstdint>
#include <optional>

#include "plugin/projector/placement/placement.h"

namespace kavel {

// Nullopt and false leave the parameter to the host.
std::optional<host::GeData> GetProjectorParameter(const host::BaseObject& object, std::int32_t id);
bool SetProjectorParameter(const Placement& placement, RecordCache& cache, std::int32_t id,
                           const host::GeData& value);

// False greys out a control that has no effect in the present state.
bool IsProjectorParameterEnabled(const host::BaseContainer& data, std::int32_t id);

}  // namespace kavel
