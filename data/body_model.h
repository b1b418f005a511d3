// Builds the 3D models of projector bodies. Lengths are in metres; the lens is at the origin and
// points towards +z, y is up.
#pragma once

#include <string_view>

#include "engine/geometry/model_mesh.h"

namespace kavel {

struct BodyShape {
  double width = 0;
  double height = 0;
  double depth = 0;
  double mount_x = 0;  // lens offset from the centre of the front face
  double mount_y = 0;
  double opening = 0;  // diameter of the hole that the lens sits in
};

// A body style, looked up by name: "soft", "sleek" or "rugged". Other names yield null.
struct BodyLook;
const BodyLook* FindBodyLook(std::string_view name);

// Builds a body whose bounding box, including feet, collar and grips, is exactly the shape's size.
ModelMesh BuildBody(const BodyShape& body, const BodyLook& look);

}  // namespace kavel
