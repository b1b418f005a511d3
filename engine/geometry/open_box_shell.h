// Builds a gate (the rectangle through which a projector shines) and the shell of a box that opens
// onto it. The box runs along x and the gate is perpendicular to it. Thread-safe.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/geometry/poly_mesh.h"

namespace kavel {

struct Gate {
  double width = 0;   // along y
  double height = 0;  // along z
  double depth = 0;   // the gate's x coordinate
  double offset_y = 0;
  double offset_z = 0;
};

// The gate as one face.
PolyMesh MakeGateQuad(const Gate& gate);

// With `include_gate`, the gate is added as the last face and closes the box. A flared box widens
// around the projector, so that a large gate does not turn it into a narrow tunnel.
PolyMesh MakeOpenBoxShell(const Gate& gate, bool include_gate, bool flared);

}  // namespace kavel
