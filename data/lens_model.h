// Builds the 3D models of lenses. Lengths are in metres; the lens starts at the origin and extends
// towards +z, y is up.
#pragma once

#include "engine/geometry/model_mesh.h"

namespace kavel {

// The mesh has the material slots "LensOff" and "LensOn" and the light's exit point and direction.
// A bent lens turns upwards.
ModelMesh BuildLens(const ProceduralLensGeometry& lens);

}  // namespace kavel
