// Converts host values to and from engine values and JSON. Any thread.
#pragma once

#include <string>

#include "engine/base/json.h"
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

// [x, y, z]. The parsers throw std::runtime_error, quoting the bad value.
host::Vector ParseVectorJson(const Json& value);
Json VectorToJson(const host::Vector& v);

// {"off", "v1", "v2", "v3"}, each a vector.
host::Matrix ParseMatrixJson(const Json& value);
Json MatrixToJson(const host::Matrix& m);

}  // namespace kavel
