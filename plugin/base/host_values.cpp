#include "plugin/base/host_values.h"

#include <stdexcept>

#include "engine/math/json_forms.h"

namespace kavel {

std::string ToStdString(const host::String& text) {
  return text.Utf8();
}

host::String ToC4DString(const std::string& text) {
  return host::String(text.c_str());
}

host::Vector ParseVectorJson(const Json& value) {
  return ToHostVector(ParseVec3Json(value));
}

Json VectorToJson(const host::Vector& v) {
  return Vec3ToJson(ToVector3D(v));
}

host::Matrix ParseMatrixJson(const Json& value) {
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
