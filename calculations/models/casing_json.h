// The JSON forms of a procedural body and lens. JSON has metres, the records centimetres. Any
// thread, unless noted.
#pragma once

#include "engine/base/json.h"
#include "engine/settings/casing_sizes.h"
#include "host/values/matrix.h"

namespace kavel {

// The member `key` in centimetres; `fallback`, unchanged, unless it is a number.
double LengthOr(const Json& input, const char* key, double fallback);

// Anything missing gets the size of a plain body with a straight lens. Throws unless `lens` is an
// object whose "type", if any, is a number.
CasingParametersCm CasingParametersFromJson(const Json& body, const Json& lens);
LensPreset LensPresetFromJson(const Json& lens);

Json CasingBodyToJson(const BodyPreset& body);
Json CasingLensToJson(const LensPreset& lens);

// "lens_origin" and the three "lens_axis_" members, for a lens object with that local matrix.
Json LensPlacementToJson(const host::Matrix& local);
// Also has the position and axes of the lens object, if the host can make one. Main thread.
Json LensExitToJson(const CasingParametersCm& casing, const LensExitFrame& exit);

}  // namespace kavel
