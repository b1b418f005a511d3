// A frame or affine transform in double precision. Columns 0 to 2 are the axes and column 3 is the
// origin. Points are column vectors, and the bottom row is ignored. A plain value; thread-safe.
#pragma once

#include <array>

#include "engine/math/vector3d.h"

namespace kavel {

class Matrix4x4 {
 public:
  // The identity.
  Matrix4x4() = default;
  // Takes the elements in row-major order.
  explicit Matrix4x4(const std::array<double, 16>& elements) : m_(elements) {}

  static Matrix4x4 Identity() { return {}; }
  // The axes are neither normalised nor orthogonalised.
  static Matrix4x4 FromBasis(const Vector3D& origin, const Vector3D& x_axis, const Vector3D& y_axis,
                             const Vector3D& z_axis);

  double operator()(int row, int column) const { return m_[4 * row + column]; }
  double& operator()(int row, int column) { return m_[4 * row + column]; }

  Vector3D AxisX() const { return Column(0); }
  Vector3D AxisY() const { return Column(1); }
  Vector3D AxisZ() const { return Column(2); }
  Vector3D Translation() const { return Column(3); }

  Vector3D TransformPoint(const Vector3D& p) const {
    return {m_[0] * p.x + m_[1] * p.y + m_[2] * p.z + m_[3],
            m_[4] * p.x + m_[5] * p.y + m_[6] * p.z + m_[7],
            m_[8] * p.x + m_[9] * p.y + m_[10] * p.z + m_[11]};
  }
  // Transforms a direction, ignoring the translation.
  Vector3D TransformVector(const Vector3D& v) const {
    return {m_[0] * v.x + m_[1] * v.y + m_[2] * v.z, m_[4] * v.x + m_[5] * v.y + m_[6] * v.z,
            m_[8] * v.x + m_[9] * v.y + m_[10] * v.z};
  }

  // The general inverse, including mirrored frames. Throws std::runtime_error if a pivot is below
  // 1e-12.
  Matrix4x4 Inverse() const;

  friend bool operator==(const Matrix4x4&, const Matrix4x4&) = default;

 private:
  Vector3D Column(int c) const { return {m_[c], m_[4 + c], m_[8 + c]}; }

  std::array<double, 16> m_ = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};
};

}  // namespace kavel
