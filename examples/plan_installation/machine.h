// Builds a catalogue projector as scene objects. Centimetres, Y up.
#pragma once

#include <filesystem>

#include "engine/catalogue/projector_database.h"
#include "engine/settings/projector_settings.h"
#include "host/scene/document.h"

namespace kavel {

// Adds the body and the lens with their materials, with the light's exit point at `lens` and the
// beam along -Z. Saves the textures in the folder `textures`. Returns the height of the body's
// underside.
double AddMachine(host::BaseDocument& document, const ProjectorDatabase& database,
                  const ProjectorSettings& settings, const host::Vector& lens,
                  const std::filesystem::path& textures);

}  // namespace kavel
