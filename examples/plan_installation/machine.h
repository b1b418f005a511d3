// A projector of the catalogue as objects of a scene. Centimetres, Y up.
#pragma once

#include <filesystem>

#include "engine/catalogue/projector_database.h"
#include "engine/settings/projector_settings.h"
#include "host/scene/document.h"

namespace kavel {

// Body and lens in their materials, with the point where the light leaves at `lens` and the beam
// along -Z. Its textures are saved into the folder `textures`. Answers the height of its underside.
double AddMachine(host::BaseDocument& document, const ProjectorDatabase& database,
                  const ProjectorSettings& settings, const host::Vector& lens,
                  const std::filesystem::path& textures);

}  // namespace kavel
