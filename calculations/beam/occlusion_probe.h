// Probes what blocks the beams of a scene file's projectors. Main thread.
#pragma once

#include "engine/base/json.h"

namespace kavel {

// For each top-level projector of the scene at "path": the shadow test on a grid of points in and
// around its beam, and the lux meter's reading at some of them. Centimetres, Y up.
Json OcclusionSceneProbe(const Json& input);

}  // namespace kavel
