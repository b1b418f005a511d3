// The 3D models of projector bodies. Metres; the lens sits at the origin and shines towards +z, y
// is up.
#pragma once

#include <string_view>

#include "engine/geometry/model_mesh.h"

namespace kavel {

struct BodyShape {
  double width = 0;
  double height = 0;
  double depth = 0;
  double mount_x = 0;  // of the lens, from the middle of the front
  double mount_y = 0;
  double opening = 0;  // diameter of the hole that the lens sits in
};

// "soft", "sleek" or "rugged". Null for any other name.
struct BodyLook;
const BodyLook* FindBodyLook(std::string_view name);

// A machine that fills the shape's size to its last millimetre, feet, collar and grips included.
ModelMesh BuildBody(const BodyShape& body, const BodyLook& look);

}  // namespace kavel
