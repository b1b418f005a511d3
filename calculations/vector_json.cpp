/*
 * Converts vectors and matrices to and from JSON, checking shapes on the way in. Host vectors go
 * through Vector3D, so both kinds share one format and one set of checks, and a host matrix is
 * four such vectors.
 */
#include "calculations/vector_json.h"

#include <stdexcept>

#include "plugin/base/host_values.h"

namespace kavel {

Vector3D ParseVec3Json(const Json& value) {
  // The length must be exact: [1, 2] and [1, 2, 3, 4] are both refused.
  if (!value.is_array() || value.size() != 3) {
    throw std::runtime_error("[x, y, z] expected, got " + CompactText(value));
  }
  const double x = ParseNumberJson(value[0]);
  const double y = ParseNumberJson(value[1]);
  const double z = ParseNumberJson(value[2]);
  return {x, y, z};
}

Json Vec3ToJson(const Vector3D& v) {
  return Json::array({v.x, v.y, v.z});
}

host::Vector ParseVectorJson(const Json& value) {
  return ToHostVector(ParseVec3Json(value));
}

Json VectorToJson(const host::Vector& v) {
  return Vec3ToJson(ToVector3D(v));
}

Matrix4x4 ParseMatrix4x4Json(const Json& value) {
  // Quotes the whole matrix even when a single row is at fault, because it captures `value` and
  // not the row.
  const auto refuse = [&value] {
    throw std::runtime_error("4 rows of 4 expected, got " + CompactText(value));
  };
  // `refuse` always throws, so the code after each check can rely on the shape.
  if (!value.is_array() || value.size() != 4) refuse();
  Matrix4x4 m;
  for (int r = 0; r < 4; ++r) {
    const Json& row = value[r];
    if (!row.is_array() || row.size() != 4) refuse();
    // The outer index is the row: value[1][3] goes to m(1, 3), and Matrix4x4ToJson writes it back
    // to the same place.
    for (int c = 0; c < 4; ++c) m(r, c) = ParseNumberJson(row[c]);
  }
  return m;
}

Json Matrix4x4ToJson(const Matrix4x4& m) {
  Json rows = Json::array();
  for (int r = 0; r < 4; ++r) rows.push_back(Json::array({m(r, 0), m(r, 1), m(r, 2), m(r, 3)}));
  return rows;
}

host::Matrix ParseMatrixJson(const Json& value) {
  // Checked first, so that an array is refused with the expected form in the message.
  if (!value.is_object()) {
    throw std::runtime_error("{off, v1, v2, v3} expected, got " + CompactText(value));
  }
  // Parse in this order, so that the error names the first bad member.
  host::Matrix m;
  m.off = ParseVectorJson(value.at("off"));
  m.v1 = ParseVectorJson(value.at("v1"));
  m.v2 = ParseVectorJson(value.at("v2"));
  m.v3 = ParseVectorJson(value.at("v3"));
  return m;
}

Json MatrixToJson(const host::Matrix& m) {
  return {{"off", VectorToJson(m.off)},
          {"v1", VectorToJson(m.v1)},
          {"v2", VectorToJson(m.v2)},
          {"v3", VectorToJson(m.v3)}};
}

}  // namespace kavel
