// Values of the host as those of the engine and as JSON. Any thread.
#pragma once

#include <string>

#include "engine/base/json.h"
#include "engine/math/vector3d.h"
#include "host/values/matrix.h"
#include "host/values/string.h"

namespace kavel {

// The same three numbers. Where axes or units differ, frame_conversions.h has the way.
inline host::Vector ToHostVector(const Vector3D& v) {
  return {v.x, v.y, v.z};
}
inline Vector3D ToVector3D(const host::Vector& v) {
  return {v.x, v.y, v.z};
}

// UTF-8; a text that was never filled is an empty one.
std::string ToStdString(const host::String& text);
// Up to the first NUL.
host::String ToC4DString(const std::string& text);

// [x, y, z]. The readers throw std::runtime_error and quote the bad value.
host::Vector ParseVectorJson(const Json& value);
Json VectorToJson(const host::Vector& v);

// {"off", "v1", "v2", "v3"}, a vector each.
host::Matrix ParseMatrixJson(const Json& value);
Json MatrixToJson(const host::Matrix& m);

}  // namespace kavel
