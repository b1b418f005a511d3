// Access to the process-wide projector catalogue. Any thread.
#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>

#include "engine/catalogue/projector_database.h"

namespace kavel {

// Null when no usable catalogue exists. Hold the pointer while its rows are in use: after an update
// the next call returns another instance.
std::shared_ptr<const ProjectorDatabase> GetProjectorDatabase();

// The file of the open catalogue; empty when none is open.
std::filesystem::path GetProjectorDatabasePath();

// Loads the 3D models of the projector's other lenses on a module thread, so that switching lenses
// does not stall. Runs once per projector id until the catalogue is replaced.
void PrefetchLensModelsAsync(std::int32_t projector, std::int32_t lens);

}  // namespace kavel
