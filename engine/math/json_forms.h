// Converts vectors and matrices to and from JSON. Parsers throw std::runtime_error quoting the bad
// value.
#pragma once

#include "engine/base/json.h"
#include "engine/math/matrix4x4.h"

namespace kavel {

// [x, y, z]
Vector3D ParseVec3Json(const Json& value);
Json Vec3ToJson(const Vector3D& v);

// Four rows of four numbers.
Matrix4x4 ParseMatrix4x4Json(const Json& value);
Json Matrix4x4ToJson(const Matrix4x4& m);

}  // namespace kavel
