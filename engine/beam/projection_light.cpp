/*
 * Fits light cones, gates and collars to a picture one unit wide, whose distance is then the throw
 * ratio itself. CornerRays supplies the corners with the beam along +Z. FitTiltedConeFrame aims a
 * frame at the picture's centre and measures the corners in it, and the gate scale and collar
 * build on that frame. The untilted functions measure the same corners about the lens axis.
 * TurnedBack converts results to the projection frame at the very end.
 */
#include "engine/beam/projection_light.h"

#include <algorithm>

#include "engine/math/unit_vector.h"

namespace kavel {
namespace {

// Returns the rays from the lens to the corners of a unit-width picture, with the beam along +Z.
std::array<Vector3D, 4> CornerRays(const ProjectionParams& params) {
  // The order starts at the bottom left and so differs from PictureCorners.
  const double left = params.shift_h - 0.5;
  const double right = params.shift_h + 0.5;
  const double half_height = OneUnlessPositive(params.aspect) / 2;
  const double bottom = params.shift_v - half_height;
  const double top = params.shift_v + half_height;
  const double depth = OneUnlessPositive(params.throw_ratio);
  return {{{left, bottom, depth}, {right, bottom, depth}, {right, top, depth}, {left, top, depth}}};
}

Vector3D TurnedBack(const Vector3D& v) {
  return {v.x, v.y, -v.z};
}

}  // namespace

Matrix4x4 LookAtMatrix(const Vector3D& direction, const Vector3D& up, double roll) {
  const auto forward = UnitVector(direction, 1e-10);
  if (!forward) return {};

  // The cross product vanishes when `up` is parallel to the direction, which leaves the sideways
  // axis undefined.
  auto level = UnitVector(Cross(up, *forward), 1e-6);
  if (!level) {
    // Picks a world axis that cannot be parallel to the direction: X unless the direction is
    // nearly along X, otherwise Y.
    const bool off_x = std::fabs(forward->x) < 0.9;
    const Vector3D other_up = off_x ? Vector3D{1, 0, 0} : Vector3D{0, 1, 0};
    level = Vector3D::Normalized(Cross(other_up, *forward));
  }
  const Vector3D x = *level;
  const Vector3D y = Vector3D::Normalized(Cross(*forward, x));
  if (roll == 0) return Matrix4x4::FromBasis({}, x, y, *forward);

  const double c = std::cos(roll), s = std::sin(roll);
  // A positive roll turns the X axis towards Y.
  return Matrix4x4::FromBasis({}, c * x + s * y, c * y - s * x, *forward);
}

TiltedConeFrame FitTiltedConeFrame(const ProjectionParams& params, const ConeLimits& limits) {
  const double throw_ratio = OneUnlessPositive(params.throw_ratio);
  const Vector3D to_centre =
      Vector3D::Normalized({params.shift_h / throw_ratio, params.shift_v / throw_ratio, 1});
  const Matrix4x4 frame = LookAtMatrix(to_centre, {0, 1, 0}, 0);
  TiltedConeFrame cone{.x = frame.AxisX(), .y = frame.AxisY(), .z = frame.AxisZ()};

  double u = 0, v = 0;
  for (const Vector3D& corner : CornerRays(params)) {
    const double depth = Dot(corner, cone.z);
    // Dividing by a depth of zero or less would give a meaningless tangent, so such a corner is
    // left out.
    if (!(depth > 1e-9)) continue;
    // The largest tangent on either side counts, because the cone is symmetric. Unshifted, with a
    // throw ratio of 2 and an aspect of 0.5, u is 0.5 / 2 = 0.25 and v is 0.125.
    u = std::max(u, std::fabs(Dot(corner, cone.x)) / depth);
    v = std::max(v, std::fabs(Dot(corner, cone.y)) / depth);
  }
  // Without a usable corner, falls back to the tangents of the unshifted picture.
  if (u <= 0 || v <= 0) {
    u = 1 / (2 * throw_ratio);
    v = OneUnlessPositive(params.aspect) / (2 * throw_ratio);
  }
  cone.max_u = std::min(limits.cap, limits.margin * u);
  cone.max_v = std::min(limits.cap, limits.margin * v);
  return cone;
}

TiltedProjectionCone FitTiltedProjectionCone(const ProjectionParams& params,
                                             const ConeLimits& limits) {
  const TiltedConeFrame cone = FitTiltedConeFrame(params, limits);
  // Flipping z mirrors the frame, so the third axis is negated to make tilt_x, tilt_y and tilt_z
  // right-handed again.
  return {.axis = TurnedBack(cone.z),
          .tilt_x = TurnedBack(cone.x),
          .tilt_y = TurnedBack(cone.y),
          .tilt_z = -TurnedBack(cone.z),
          .max_u = cone.max_u,
          .max_v = cone.max_v};
}

double ProjectionGateScale(const ProjectionParams& params, double clearance) {
  const TiltedConeFrame cone = FitTiltedConeFrame(params);
  double nearest = 1e30;
  for (const Vector3D& corner : CornerRays(params)) {
    nearest = std::min(nearest, Dot(corner, cone.z));
  }
  // The nearest corner decides, so that no scaled corner comes closer than the clearance: a
  // nearest depth of 2 and a clearance of 0.1 give 0.05. The floor limits the scale to 20 times
  // the clearance.
  return clearance / std::max(0.05, nearest);
}

CollarCornerSet CollarCorners(const ProjectionParams& params, double clearance,
                              double collar_margin) {
  const TiltedConeFrame cone = FitTiltedConeFrame(params);
  for (const Vector3D& corner : CornerRays(params)) {
    if (!(Dot(corner, cone.z) > 1e-9)) return {};
  }
  const auto corner = [&](double side_u, double side_v) {
    // The ray has a component of exactly 1 along the axis, so all four corners lie in one plane at
    // `clearance`. The tangents already include the cone's own margin, so by default the collar is
    // 1.02 * 1.1 = 1.122 times the picture's extent, unless the cap applies.
    const Vector3D ray = cone.z + side_u * collar_margin * cone.max_u * cone.x +
                         side_v * collar_margin * cone.max_v * cone.y;
    return clearance * TurnedBack(ray);
  };
  return {true, {corner(-1, -1), corner(1, -1), corner(1, 1), corner(-1, 1)}};
}

double FitUntiltedConeTangent(const ProjectionParams& params, const ConeLimits& limits) {
  double largest = 0;
  for (const Vector3D& corner : CornerRays(params)) {
    // CornerRays makes z positive, so the division is defined.
    const double x = corner.x / corner.z;
    const double y = corner.y / corner.z;
    largest = std::max(largest, std::sqrt(x * x + y * y));
  }
  return std::min(limits.cap, limits.margin * largest);
}

GoboWindowFit UntiltedGoboWindow(const ProjectionParams& params) {
  const double throw_ratio = OneUnlessPositive(params.throw_ratio);
  const double aspect = OneUnlessPositive(params.aspect);
  const double tangent = FitUntiltedConeTangent(params);
  const double half_side = tangent * throw_ratio;
  // The window's edges are half_side from the axis, while the picture's left edge is at shift_h -
  // 0.5 and its top at shift_v + aspect / 2. Dividing by the aspect turns widths into fractions of
  // the height. With throw ratio and aspect 1 and no shift, half_side is about 0.721 and u0 and v0
  // are about -0.221.
  return {.cone_tangent = tangent,
          .side = 2 * half_side,
          .u0 = 0.5 - params.shift_h - half_side,
          .v0 = (params.shift_v + aspect / 2 - half_side) / aspect};
}

double OpenBoxCacheScale(double throw_ratio, double base) {
  // The depth is throw_ratio * scale. A ratio of 0.25 gives a scale of 4 * base and a depth of
  // exactly `base`; from 0.5 upwards the factor stays 2 and the box gets deeper.
  return base * (throw_ratio > 0 ? std::max(1 / throw_ratio, 2.0) : 2.0);
}

GateBoxExtents OpenBoxCacheExtents(const ProjectionParams& params, double clearance) {
  const double scale = OpenBoxCacheScale(params.throw_ratio, clearance);
  return {.scale = scale,
          .width = scale,
          .height = params.aspect * scale,
          .depth = params.throw_ratio * scale,
          .offset_right = params.shift_h * scale,
          .offset_up = params.shift_v * scale};
}

double ShadowGateClearanceFor(double scene_reach) {
  // A reach of 100 wants 0.05 * 1.1 = 0.055, and the eighth step of 15% is the first to get there,
  // at about 0.061.
  const double wanted = std::max(0.01, scene_reach / 2000) * 1.1;
  double clearance = 0.02;
  while (wanted > clearance && clearance < 0.25) clearance *= 1.15;
  // The last step can overshoot, from about 0.248 to 0.285.
  return std::min(clearance, 0.25);
}

}  // namespace kavel
