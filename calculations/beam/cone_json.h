// The JSON forms of beams and light sources. JSON has metres and Z up, the results the host's
// centimetres and axes. The readers throw at the first missing or malformed member. Any thread.
#pragma once

#include "engine/base/json.h"
#include "engine/beam/projection.h"
#include "plugin/projector/placement/projector_cone.h"

namespace kavel {

// The required member `key`, as a host point or a host direction.
host::Vector HostPointAt(const Json& input, const char* key);
host::Vector HostDirectionAt(const Json& input, const char* key);
Json HostPointToJson(const host::Vector& point);
Json HostDirectionToJson(const host::Vector& direction);

// "right", "up" and "forward" as the host keeps a beam: {-right, up, -forward}.
host::Matrix ReadBeamAxesJson(const Json& input);
// The same with "apex" as its origin.
host::Matrix ReadProjectorBasisJson(const Json& input);
ProjectorCone ReadConeJson(const Json& input);

// Without the source's name.
Json ProjectorLightSourceToJson(const ProjectorLightSource& source);
Json ProjectedRectToJson(const ProjectedRect& rect);

}  // namespace kavel
