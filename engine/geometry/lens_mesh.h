// The mesh of a procedural lens: a barrel that leaves the body straight ahead, may bend by 90 or
// 180 degrees, and ends in a rim with a recessed glass dome. Thread-safe.
#pragma once

#include <cstdint>
#include <string>

#include "engine/geometry/model_mesh.h"
#include "engine/math/vector3d.h"

namespace kavel {

struct LensBuildResult {
  ModelMesh mesh;                    // slots "LensOff" and, for the glass, "LensOn"
  std::int32_t glassFirstFace = -1;  // this face and all later ones are glass
  Vector3D exitPoint;                // where the light exits, in metres
  Vector3D exitDirection;
  double phongAngleDeg = 40;
  bool ok = false;
  std::string error;  // set if no mesh was built
};

// Sizes are in metres. Segment counts are clamped between the minimum for a ring and 1000, and the
// rotation is ignored. For a 90-degree lens, l1 extends to the axis of the bend, like
// LensFrame::l1_eff. Impossible sizes produce an error.
LensBuildResult BuildLensGeometry(const ProceduralLensGeometry& lens);

}  // namespace kavel
