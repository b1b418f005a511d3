#include "engine/beam/aim.h"

#include <limits>
#include <numbers>

#include "engine/beam/beam_frame.h"
#include "engine/math/unit_vector.h"

namespace kavel {
namespace {

constexpr double kPi = std::numbers::pi;
constexpr double kFrozen = kPi / 9;     // closer to the vertical, only `edge` is used
constexpr double kLevel = 2 * kPi / 9;  // farther from it, only the natural right vector is used

Vector3D UpFromRight(const Vector3D& right, const Vector3D& aim) {
  const Vector3D up = Cross(right, aim);
  return SquaredLength(up) > 1e-12 ? Vector3D::Normalized(up) : Vector3D{0, 0, 1};
}

// Returns the signed angle about Z between two horizontal vectors.
double AngleBetween(const Vector3D& from, const Vector3D& to) {
  return std::atan2(from.x * to.y - from.y * to.x, from.x * to.x + from.y * to.y);
}

Vector3D FirstEdge(const Vector3D& aim, const Vector3D& natural, bool vertical) {
  if (!vertical) return natural;
  const Vector3D right = Cross(aim, MakeBeamFrame(aim, {0, 0, 1}, 0).up);
  const Vector3D level = {right.x, right.y, 0};
  return SquaredLength(level) > 1e-12 ? Vector3D::Normalized(level) : Vector3D{1, 0, 0};
}

// Blends the remembered right vector with the natural one. The sweep is unwrapped relative to its
// previous value, so that it stays continuous past 180 degrees.
Vector3D BlendedRight(const Vector3D& natural, double from_vertical, AimState& state) {
  const double angle = AngleBetween(state.edge, state.inverted ? -natural : natural);
  state.sweep = angle + 2 * kPi * std::round((state.sweep - angle) / (2 * kPi));
  const double s = (from_vertical - kFrozen) / kFrozen;
  const double turn = s * s * (3 - 2 * s) * state.sweep;
  const double start = std::atan2(state.edge.y, state.edge.x);
  return {std::cos(start + turn), std::sin(start + turn), 0};
}

double AngleFromVertical(const Vector3D& aim) {
  return std::atan2(std::sqrt(aim.x * aim.x + aim.y * aim.y), std::fabs(aim.z));
}

}  // namespace

Vector3D ResolveAimUp(const Vector3D& direction, AimState& state) {
  // Treat a non-finite aim as zero, so that it cannot corrupt the remembered state.
  const Vector3D aim =
      UnitVector(direction, std::numeric_limits<double>::min()).value_or(Vector3D{});
  const double level_length = std::sqrt(aim.x * aim.x + aim.y * aim.y);
  const double from_vertical = AngleFromVertical(aim);
  const bool vertical = !(level_length > 1e-9);
  const Vector3D natural =
      vertical ? Vector3D{} : Vector3D{aim.y / level_length, -aim.x / level_length, 0};

  if (from_vertical >= kLevel) {
    state.edge = state.inverted ? -natural : natural;
    state.sweep = 0;
    state.valid = true;
    return UpFromRight(state.edge, aim);
  }
  if (!state.valid) {
    state = {.edge = FirstEdge(aim, natural, vertical), .valid = true};
  }
  if (from_vertical > kFrozen) {
    return UpFromRight(BlendedRight(natural, from_vertical, state), aim);
  }
  if (!vertical) {
    state.inverted = natural.x * state.edge.x + natural.y * state.edge.y < 0;
    state.sweep = AngleBetween(state.edge, state.inverted ? -natural : natural);
  }
  return UpFromRight(state.edge, aim);
}

bool IsLevelAim(const Vector3D& direction) {
  return AngleFromVertical(direction) >= kLevel;
}

}  // namespace kavel
