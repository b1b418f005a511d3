// The vectors and matrices of the engine and of the host as JSON, without a change of unit or axes.
// The parsers throw std::runtime_error, quoting the bad value. Any thread.
#pragma once

#include "engine/base/json.h"
#include "engine/math/matrix4x4.h"
#include "host/values/matrix.h"

namespace kavel {

// [x, y, z]
Vector3D ParseVec3Json(const Json& value);
Json Vec3ToJson(const Vector3D& v);
host::Vector ParseVectorJson(const Json& value);
Json VectorToJson(const host::Vector& v);

// Four rows of four numbers.
Matrix4x4 ParseMatrix4x4Json(const Json& value);
Json Matrix4x4ToJson(const Matrix4x4& m);

// {"off", "v1", "v2", "v3"}, each a vector.
host::Matrix ParseMatrixJson(const Json& value);
Json MatrixToJson(const host::Matrix& m);

}  // namespace kavel
