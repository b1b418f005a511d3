// The mesh of a procedural projector body. Thread-safe.
#pragma once

#include "engine/geometry/model_mesh.h"

namespace kavel {

// Builds a box behind z = 0, UV-mapped to the atlas of casing_atlas.h. Sizes are in metres. Returns
// an empty mesh unless all sizes are finite and positive.
ModelMesh BuildBodyMesh(double width, double height, double depth);

}  // namespace kavel
