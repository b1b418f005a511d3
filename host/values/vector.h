// Points, directions, sizes and colours of the host. Centimetres, Y up, left-handed.
#pragma once

#include <cmath>

namespace host {

struct Vector {
  double x = 0;
  double y = 0;
  double z = 0;

  Vector() = default;
  constexpr Vector(double x_, double y_, double z_) : x(x_), y(y_), z(z_) {}
  // The same value on all three axes.
  constexpr explicit Vector(double v) : x(v), y(v), z(v) {}

  // Axis 0 is x and 1 is y. Other values, 3 and -1 included, fall through to z, so no index is
  // rejected.
  double& operator[](int axis) { return axis == 0 ? x : axis == 1 ? y : z; }
  double operator[](int axis) const { return axis == 0 ? x : axis == 1 ? y : z; }

  Vector& operator+=(const Vector& v) { return *this = Vector(x + v.x, y + v.y, z + v.z); }

  friend Vector operator+(const Vector& a, const Vector& b) {
    return {a.x + b.x, a.y + b.y, a.z + b.z};
  }
  friend Vector operator-(const Vector& a, const Vector& b) {
    return {a.x - b.x, a.y - b.y, a.z - b.z};
  }
  friend Vector operator-(const Vector& v) { return {-v.x, -v.y, -v.z}; }
  friend Vector operator*(const Vector& v, double s) { return {v.x * s, v.y * s, v.z * s}; }
  friend Vector operator*(double s, const Vector& v) { return v * s; }
  // Exact comparison: a vector that holds NaN is unequal even to itself.
  friend bool operator==(const Vector&, const Vector&) = default;
};

inline double Dot(const Vector& a, const Vector& b) {
  return a.x * b.x + a.y * b.y + a.z * b.z;
}
// Cross({1, 0, 0}, {0, 1, 0}) is {0, 0, 1}. Swapping the arguments flips the sign.
inline Vector Cross(const Vector& a, const Vector& b) {
  return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
// Component-wise product.
inline Vector Scaled(const Vector& a, const Vector& b) {
  return {a.x * b.x, a.y * b.y, a.z * b.z};
}
// `a` at share 0, `b` at share 1.
inline Vector Lerp(const Vector& a, const Vector& b, double share) {
  // Shares outside 0 to 1 extrapolate: between 2 and 4, a share of 1.5 gives 5.
  return a + (b - a) * share;
}
// fmin passes over NaN: where one component is NaN, the other vector's is taken. With std::min the
// result would depend on the argument order.
inline Vector Min(const Vector& a, const Vector& b) {
  return {std::fmin(a.x, b.x), std::fmin(a.y, b.y), std::fmin(a.z, b.z)};
}
inline Vector Max(const Vector& a, const Vector& b) {
  return {std::fmax(a.x, b.x), std::fmax(a.y, b.y), std::fmax(a.z, b.z)};
}
inline double SquaredLength(const Vector& v) {
  return Dot(v, v);
}
inline double Length(const Vector& v) {
  // The squares overflow to infinity once a component exceeds about 1e154, although the length
  // itself would still fit.
  return std::sqrt(SquaredLength(v));
}
// A zero vector stays zero.
Vector Normalized(const Vector& v);

}  // namespace host
