// The model of a hand-held light meter. Thread-safe.
#pragma once

#include "engine/geometry/poly_mesh.h"

namespace kavel {

// A round sensor head centred on the origin (the measured point) and facing +x, with a body
// extending along -z. At scale 1 the head's radius is 0.25 and the body ends at -0.75.
PolyMesh MakeProbeMesh(double scale);

}  // namespace kavel
