// The mesh of a procedural lens: a barrel that leaves the body straight ahead, may turn sideways
// once or back again, and ends in a rim with a recessed glass dome. Safe on any thread.
#pragma once

#include <cstdint>
#include <string>

#include "engine/geometry/model_mesh.h"
#include "engine/math/vector3d.h"

namespace kavel {

struct LensBuildResult {
  ModelMesh mesh;                    // slots "LensOff" and, for the glass, "LensOn"
  std::int32_t glassFirstFace = -1;  // the glass is that face and all after it
  Vector3D exitPoint;                // where the light leaves, metres
  Vector3D exitDirection;
  double phongAngleDeg = 40;
  bool ok = false;
  std::string error;  // why there is no mesh
};

// `lens` gives the sizes in metres and the numbers of segments, which are held to what makes a
// ring and to 1000. Its rotation does not count. Here l1 of a lens that is bent once reaches up to
// the axis of its bend, as LensFrame::l1_eff does. Sizes that make no lens are refused.
LensBuildResult BuildLensGeometry(const ProceduralLensGeometry& lens);

}  // namespace kavel
