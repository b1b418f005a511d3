/*
 * Builds a frame from its axes and inverts matrices. Inverse works on all sixteen elements,
 * including the bottom row that TransformPoint leaves out.
 */
#include "engine/math/matrix4x4.h"

#include <cmath>
#include <stdexcept>
#include <utility>

namespace kavel {

Matrix4x4 Matrix4x4::FromBasis(const Vector3D& origin, const Vector3D& x_axis,
                               const Vector3D& y_axis, const Vector3D& z_axis) {
  return Matrix4x4({x_axis.x, y_axis.x, z_axis.x, origin.x,  //
                    x_axis.y, y_axis.y, z_axis.y, origin.y,  //
                    x_axis.z, y_axis.z, z_axis.z, origin.z,  //
                    0, 0, 0, 1});
}

// Gauss-Jordan elimination of [M | I] with partial pivoting. Keep the order of the operations:
// stored results are compared bit for bit.
Matrix4x4 Matrix4x4::Inverse() const {
  double a[4][8] = {};
  for (int r = 0; r < 4; ++r) {
    for (int c = 0; c < 4; ++c) a[r][c] = m_[4 * r + c];
    a[r][4 + r] = 1;
  }
  for (int c = 0; c < 4; ++c) {
    int chosen = c;
    for (int r = c + 1; r < 4; ++r) {
      if (std::fabs(a[r][c]) > std::fabs(a[chosen][c])) chosen = r;
    }
    // The limit is absolute, so a regular matrix with very small axes also throws.
    if (std::fabs(a[chosen][c]) < 1e-12) {
      throw std::runtime_error("Matrix4x4: singular matrix, cannot invert");
    }
    if (chosen != c) std::swap(a[chosen], a[c]);
    // Copied because the loop overwrites a[c][c] in its first step. Columns before c are already
    // zero in this row and can be skipped.
    const double pivot = a[c][c];
    for (int k = c; k < 8; ++k) a[c][k] /= pivot;
    // Clears the rows above the pivot too, so the left half ends as the identity and needs no back
    // substitution.
    for (int r = 0; r < 4; ++r) {
      if (r == c) continue;
      const double factor = a[r][c];
      for (int k = c; k < 8; ++k) a[r][k] -= factor * a[c][k];
    }
  }
  Matrix4x4 inverse;
  for (int r = 0; r < 4; ++r) {
    for (int c = 0; c < 4; ++c) inverse.m_[4 * r + c] = a[r][4 + c];
  }
  return inverse;
}

}  // namespace kavel
