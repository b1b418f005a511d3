// Vectors and matrices as JSON values. Readers throw std::runtime_error and quote the bad value.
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
