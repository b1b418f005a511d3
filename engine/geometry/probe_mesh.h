// The model of a hand-held light meter. Safe on any thread.
#pragma once

#include "engine/geometry/poly_mesh.h"

namespace kavel {

// A round sensor head around the origin, which is the point that is measured, facing +x, above a
// body that reaches down along -z. At scale 1 the head's radius is 0.25 and the body ends at -0.75.
PolyMesh MakeProbeMesh(double scale);

}  // namespace kavel
