// The menus in which the user chooses a projector's frame and its accessory. Thread-safe.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/catalogue/projector_database.h"

namespace kavel {

// The fixed entries, and then what the catalogue has for the model. Without a catalogue there are
// only the fixed ones. `lens` is the one with which the others may be in conflict, or 0.
std::vector<LookupRow> FrameMenu(const ProjectorDatabase* database, std::int32_t projector,
                                 std::int32_t lens);
std::vector<LookupRow> AccessoryMenu(const ProjectorDatabase* database, std::int32_t projector,
                                     std::int32_t lens);

}  // namespace kavel
