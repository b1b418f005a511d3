#include "host/viewport/handle_info.h"

#include <cmath>
#include <optional>

#include "host/viewport/view.h"

namespace host {
namespace {

// Directions whose angle has a smaller sine count as parallel.
constexpr double kParallel = 1e-6;

// Where the ray's line meets the plane, or nullopt when it runs along it.
std::optional<double> Meet(const Ray& ray, const Vector& point, const Vector& normal) {
  const double facing = Dot(Normalized(ray.direction), Normalized(normal));
  if (!(std::abs(facing) > kParallel)) return std::nullopt;
  return Dot(point - ray.origin, normal) / Dot(ray.direction, normal);
}

Vector AlongLine(const HandleInfo& handle, const Matrix& matrix, const Ray& ray) {
  const Ray line = {matrix * handle.position, TransformDirection(matrix, handle.direction)};
  // The plane through the ray that is square to the line's image cuts it at its nearest point.
  const Vector normal = Cross(ray.direction, Cross(line.direction, ray.direction));
  return handle.position + handle.direction * Meet(line, ray.origin, normal).value_or(0);
}

Vector AroundCircle(const HandleInfo& handle, const Matrix& matrix, const Ray& ray) {
  const Matrix to_handle = Inverse(matrix);
  const Ray local = {to_handle * ray.origin, TransformDirection(to_handle, ray.direction)};
  const std::optional<double> distance = Meet(local, handle.center, handle.direction);
  const Vector outwards = distance ? Normalized(local.At(*distance) - handle.center) : Vector();
  return outwards == Vector() ? handle.position : handle.center + outwards * handle.radius;
}

}  // namespace

Vector HandleInfo::CalculateNewPosition(const BaseDraw& view, const Matrix& matrix,
                                        const Vector& pointer) const {
  const Projection projection = view.GetProjection();
  const Ray ray = projection.RayThrough(pointer.x, pointer.y);
  switch (type) {
    case HandleConstraint::kLinear:
      return AlongLine(*this, matrix, ray);
    case HandleConstraint::kFree:
      return Inverse(matrix) * ray.At(projection.WorldToCamera(matrix * position).z);
    case HandleConstraint::kRadial:
      return AroundCircle(*this, matrix, ray);
    case HandleConstraint::kNone:
      break;
  }
  return position;
}

}  // namespace host
