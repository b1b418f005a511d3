// The mesh of a custom frame: twelve square bars with bevelled edges along the edges of a box.
// Thread-safe.
#pragma once

#include "engine/geometry/model_mesh.h"

namespace kavel {

// In metres.
struct FrameGeometry {
  double width = 2.0;
  double height = 2.0;
  double depth = 2.0;
  double tube = 0.09;  // bar thickness
};

// The geometry of a new Frame object.
inline FrameGeometry DefaultFrameGeometry() {
  return {};
}

struct FrameBuildResult {
  ModelMesh mesh;  // centred on the origin
  double phongAngleDeg = 40;
  bool ok = false;
};

// A box without a size yields no mesh. Bars too thick for the box are reduced to a quarter of its
// smallest side.
FrameBuildResult BuildFrameGeometry(const FrameGeometry& frame);

}  // namespace kavel
