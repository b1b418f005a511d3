// A projector of the catalogue as objects of a scene. Centimetres, Y up.
#pragma once

#include "engine/settings/projector_settings.h"
#include "host/scene/document.h"

namespace kavel {

// Body and lens, with the point where the light leaves at `lens` and the beam along -Z.
void AddMachine(host::BaseDocument& document, const ProjectorSettings& settings,
                const host::Vector& lens);

}  // namespace kavel
