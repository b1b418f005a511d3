// 3D and 2D points and directions. Plain values without unit or handedness; thread-safe.
#pragma once

#include <cmath>

namespace kavel {

struct Point2 {
  double x = 0;
  double y = 0;

  friend bool operator==(const Point2&, const Point2&) = default;
};

struct Vector3D {
  double x = 0;
  double y = 0;
  double z = 0;

  // Both throw std::invalid_argument if the divisor or the squared length is exactly 0.
  static Vector3D Divide(const Vector3D& v, double s);
  static Vector3D Normalized(const Vector3D& v);

  friend bool operator==(const Vector3D&, const Vector3D&) = default;
};

inline Vector3D operator+(const Vector3D& a, const Vector3D& b) {
  return {a.x + b.x, a.y + b.y, a.z + b.z};
}
inline Vector3D operator-(const Vector3D& a, const Vector3D& b) {
  return {a.x - b.x, a.y - b.y, a.z - b.z};
}
inline Vector3D operator-(const Vector3D& v) {
  return {-v.x, -v.y, -v.z};
}
inline Vector3D operator*(const Vector3D& v, double s) {
  return {v.x * s, v.y * s, v.z * s};
}
inline Vector3D operator*(double s, const Vector3D& v) {
  return v * s;
}

inline double Dot(const Vector3D& a, const Vector3D& b) {
  return a.x * b.x + a.y * b.y + a.z * b.z;
}
inline Vector3D Cross(const Vector3D& a, const Vector3D& b) {
  return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
inline double SquaredLength(const Vector3D& v) {
  return Dot(v, v);
}
inline double Length(const Vector3D& v) {
  return std::sqrt(SquaredLength(v));
}

}  // namespace kavel
