// Custom projectors as calculations see them: one flat object of fields, and presets.
#pragma once

#include "engine/base/json.h"
#include "engine/presets/custom_projector.h"
#include "host/values/container.h"

namespace kavel {

// Makes a Lens Generator object for a moment, to see how finely a new lens is divided. Main thread.
Json CustomFieldsToJson(const host::BaseContainer& parameters);

// Writes the fields that are there, by their names in alphabetical order; null has none. Throws at
// the first that is unknown or of the wrong type; those before it stay written.
void ApplyCustomFieldsJson(host::BaseContainer& parameters, const Json& fields);

Json CustomPresetToJson(const CustomProjectorPreset& preset);

}  // namespace kavel
