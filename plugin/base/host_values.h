// Converts host values to and from engine values. Any thread.
#pragma once

#include <string>

#include "engine/math/vector3d.h"
#include "host/values/matrix.h"
#include "host/values/string.h"

namespace kavel {

// Copies the components unchanged. To convert axes or units, see frame_conversions.h.
inline host::Vector ToHostVector(const Vector3D& v) {
  return {v.x, v.y, v.z};
}
inline Vector3D ToVector3D(const host::Vector& v) {
  return {v.x, v.y, v.z};
}

// Returns UTF-8; a null string gives an empty one.
std::string ToStdString(const host::String& text);
// Stops at the first NUL.
host::String ToC4DString(const std::string& text);

}  // namespace kavel
