// The 3D models of lenses. Metres; the lens starts at the origin and leaves its machine towards +z,
// y is up.
#pragma once

#include "engine/geometry/model_mesh.h"

namespace kavel {

// With the slots "LensOff" and "LensOn" and the place and direction in which the light leaves. A
// bent lens turns upwards.
ModelMesh BuildLens(const ProceduralLensGeometry& lens);

}  // namespace kavel
