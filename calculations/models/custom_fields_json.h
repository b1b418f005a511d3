// The JSON forms of custom projectors, used by calculations: a flat object of fields, and presets.
#pragma once

#include "engine/base/json.h"
#include "engine/presets/custom_projector.h"
#include "host/values/container.h"

namespace kavel {

// Creates a temporary Lens Generator object to read its default subdivision. Main thread.
Json CustomFieldsToJson(const host::BaseContainer& parameters);

// Writes the given fields in alphabetical order of their names; null writes nothing. Throws at the
// first unknown or wrongly typed field; earlier fields stay written.
void ApplyCustomFieldsJson(host::BaseContainer& parameters, const Json& fields);

Json CustomPresetToJson(const CustomProjectorPreset& preset);

}  // namespace kavel
