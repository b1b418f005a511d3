/*
 * Composes, inverts and converts transforms to and from angles, treating the axes as the columns
 * of a 3x3 matrix.
 */
#include "host/values/matrix.h"

#include <algorithm>

namespace host {

Matrix operator*(const Matrix& a, const Matrix& b) {
  return {a * b.off, TransformDirection(a, b.v1), TransformDirection(a, b.v2),
          TransformDirection(a, b.v3)};
}

Matrix Inverse(const Matrix& m) {
  const double determinant = Dot(m.v1, Cross(m.v2, m.v3));
  // The second test catches NaN and determinants so small that the reciprocal overflows.
  if (determinant == 0 || !std::isfinite(1 / determinant)) return {};
  const double scale = 1 / determinant;
  // These three are the rows of the inverse, hence the transposition below.
  const Vector x = Cross(m.v2, m.v3) * scale;
  const Vector y = Cross(m.v3, m.v1) * scale;
  const Vector z = Cross(m.v1, m.v2) * scale;
  return {{-Dot(x, m.off), -Dot(y, m.off), -Dot(z, m.off)},
          {x.x, y.x, z.x},
          {x.y, y.y, z.y},
          {x.z, y.z, z.z}};
}

Matrix HPBToMatrix(const Vector& hpb) {
  const double sin_h = std::sin(hpb.x), cos_h = std::cos(hpb.x);
  const double sin_p = std::sin(hpb.y), cos_p = std::cos(hpb.y);
  const double sin_b = std::sin(hpb.z), cos_b = std::cos(hpb.z);
  return {
      {},
      {cos_h * cos_b - sin_h * sin_p * sin_b, -cos_p * sin_b,
       sin_h * cos_b + cos_h * sin_p * sin_b},
      {cos_h * sin_b + sin_h * sin_p * cos_b, cos_p * cos_b, sin_h * sin_b - cos_h * sin_p * cos_b},
      {-sin_h * cos_p, sin_p, cos_h * cos_p}};
}

Vector MatrixToHPB(const Matrix& m) {
  constexpr double kUpright = 1e-7;
  const Vector x = Normalized(m.v1);
  const Vector y = Normalized(m.v2);
  const Vector z = Normalized(m.v3);
  // Rounding can push a unit axis slightly past 1, where asin gives NaN.
  const double pitch = std::asin(std::clamp(z.y, -1.0, 1.0));
  // Heading and bank now turn about the same line, so the heading takes both: at pitch 90°,
  // heading 30° and bank 20° return as 50° and 0.
  if (std::abs(z.x) < kUpright && std::abs(z.z) < kUpright) {
    return {std::atan2(x.z, x.x), pitch, 0};
  }
  return {std::atan2(-z.x, z.z), pitch, std::atan2(-x.y, y.y)};
}

}  // namespace host
