// The mesh of a custom frame: twelve square bars with bevelled edges along the edges of a box.
// Safe on any thread.
#pragma once

#include "engine/geometry/model_mesh.h"

namespace kavel {

struct FrameBuildResult {
  ModelMesh mesh;  // centred on the origin
  double phongAngleDeg = 40;
  bool ok = false;
};

// Sizes in metres. A box without a size gives no mesh; bars that do not fit into it become a
// quarter of its smallest side.
FrameBuildResult BuildFrameGeometry(const FrameGeometry& frame);

}  // namespace kavel
