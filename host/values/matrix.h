// The host's transforms: an origin and three axes that need be neither normalised nor right-handed.
#pragma once

#include "host/values/vector.h"

namespace host {

struct Matrix {
  Vector off;
  Vector v1 = {1, 0, 0};
  Vector v2 = {0, 1, 0};
  Vector v3 = {0, 0, 1};

  friend bool operator==(const Matrix&, const Matrix&) = default;
};

inline Vector TransformDirection(const Matrix& m, const Vector& d) {
  return m.v1 * d.x + m.v2 * d.y + m.v3 * d.z;
}
inline Vector operator*(const Matrix& m, const Vector& p) {
  return m.off + TransformDirection(m, p);
}
// Applies `b` first.
Matrix operator*(const Matrix& a, const Matrix& b);

// Returns the identity for a singular matrix.
Matrix Inverse(const Matrix& m);
// The matrix without its translation.
inline Matrix RotationPart(const Matrix& m) {
  return {{}, m.v1, m.v2, m.v3};
}
inline Matrix WithUnitAxes(const Matrix& m) {
  return {m.off, Normalized(m.v1), Normalized(m.v2), Normalized(m.v3)};
}

// Heading, pitch and bank in radians, the host's rotation order.
Matrix HPBToMatrix(const Vector& hpb);
// Normalises the axes first. When pointing straight up or down, the bank is 0.
Vector MatrixToHPB(const Matrix& m);

}  // namespace host
