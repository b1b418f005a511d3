// Which entries of its description a projector hides in its present state. Any thread.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/settings/projector_settings.h"
#include "host/values/container.h"

namespace kavel {

// `record` is the projector's catalogue record, or null. Entries that are never shown are marked in
// the resource and not listed here.
std::vector<std::int32_t> HiddenProjectorEntries(const host::BaseContainer& data,
                                                 const ProjectorSettings* record);

}  // namespace kavel
