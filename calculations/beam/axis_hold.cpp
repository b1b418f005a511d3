/*
 * Works out where a projector's lens and body go when its build changes, so that the beam keeps
 * its line. Callers make a build key before and after the change, compare the two, and let the
 * guards choose between moving the body and sliding the lens anchor. Moving the body finds the old
 * axis and puts the new lens on its nearest point, aiming again if there is a target. Sliding
 * shifts the anchor along the new axis only. The functions share no state.
 */
#include "calculations/beam/axis_hold.h"

#include "engine/math/unit_vector.h"

namespace kavel {
namespace {

constexpr double kShortest = 1e-10;  // minimum length of a direction
// Equals a distance of 1e-5, since it is compared with squared lengths.
constexpr double kOnTarget = 1e-10;  // squared distance

// The line on which the lens has to stay.
struct Axis {
  Vector3D origin;
  Vector3D direction;

  // Correct only for a unit direction, which OldAxis ensures. With the origin at zero and
  // direction (0, 1, 0), the point (3, 4, 0) gives (0, 4, 0).
  Vector3D NearestTo(const Vector3D& point) const {
    return origin + Dot(point - origin, direction) * direction;
  }
};

// The lens is the origin of body space, so taking the rotated base pivot away from the base's
// world position gives the old lens position. A base at (0, 0, 2) with a rotated pivot of (0, 0,
// -1) puts the lens at (0, 0, 3).
Axis OldAxis(const AxisHoldChange& change) {
  const Matrix4x4 rotation = BodyRotationForFrame(change.aim, change.before.proj_dir);
  const Vector3D direction = rotation.TransformVector(change.before.proj_dir);
  return {change.base_world - rotation.TransformVector(change.before.base_pivot),
          UnitVector(direction, kShortest).value_or(Vector3D{0, 1, 0})};
}

// A lens on the target counts as a hit, because no direction is left to compare. Otherwise the
// cosine limit allows about 4.5e-5 radians; a zero beam gives 0 and misses.
bool PointsAt(const Vector3D& beam, const Vector3D& to_target) {
  if (SquaredLength(to_target) < kOnTarget) return true;
  const Vector3D direction = UnitVector(beam, kShortest).value_or(Vector3D{});
  return Dot(direction, Vector3D::Normalized(to_target)) > 0.999999999;
}

}  // namespace

AxisHoldBuildKey MakeAxisHoldBuildKey(const Vector3D& base_pivot,
                                      const std::optional<Vector3D>& mesh_shift,
                                      const std::optional<Vector3D>& projection_direction) {
  AxisHoldBuildKey key;
  key.base_pivot = mesh_shift ? base_pivot + *mesh_shift : base_pivot;
  if (projection_direction) {
    key.proj_dir = UnitVector(*projection_direction, kShortest).value_or(key.proj_dir);
  }
  return key;
}

// The tolerances are squared: by default a pivot shift of 0.001 is about the limit, and one of
// 0.002 gives 4e-6 and counts as a change.
bool BuildKeyChanged(const AxisHoldBuildKey& before, const AxisHoldBuildKey& after,
                     const BuildKeyTolerance& tolerance) {
  return SquaredLength(after.base_pivot - before.base_pivot) > tolerance.position ||
         SquaredLength(after.proj_dir - before.proj_dir) > tolerance.direction;
}

const char* AxisHoldPathName(AxisHoldPath path) {
  switch (path) {
    case AxisHoldPath::MoveBody:
      return "MoveBody";
    case AxisHoldPath::SlideLensAnchor:
      return "SlideLensAnchor";
    default:
      return "NoHold";
  }
}

// The first three guards are needed for either path. An armed target handle then rules out
// MoveBody, even when sliding is refused. The MoveBody path does not look at build_changed, so a
// caller that cares has to test it.
AxisHoldPath ChooseAxisHold(const AxisHoldGuards& guards) {
  if (!guards.automatic_switch || !guards.proj_base_mode || !guards.previous_build) {
    return AxisHoldPath::NoHold;
  }
  if (guards.target_handle_armed) {
    const bool slide = guards.build_changed && !guards.free_from_target && guards.base_pivot_valid;
    return slide ? AxisHoldPath::SlideLensAnchor : AxisHoldPath::NoHold;
  }
  const bool move = guards.from_database && guards.previous_base_placed;
  return move ? AxisHoldPath::MoveBody : AxisHoldPath::NoHold;
}

HoldAxisPose SolveHoldAxisPose(const AxisHoldChange& change, int iteration_limit) {
  const Axis axis = OldAxis(change);
  const Vector3D& body_direction = change.after.proj_dir;
  Matrix4x4 rotation = BodyRotationForFrame(change.aim, body_direction);
  // Both lambdas read the rotation by reference, so each call gives the offset and lens for the
  // latest aim.
  const auto base_from_lens = [&] { return rotation.TransformVector(change.after.base_pivot); };
  const auto lens = [&] { return axis.NearestTo(change.base_world - base_from_lens()); };

  HoldAxisPose pose;
  if (change.target) {
    // A working copy carries the aim state from one round to the next; the caller's state stays as
    // it was.
    AimState state = change.aim_state;
    for (int i = 0; i < iteration_limit; ++i) {
      const Vector3D to_target = *change.target - lens();
      // Also keeps a zero vector from being normalized in the next step.
      if (SquaredLength(to_target) < kOnTarget) break;
      const Vector3D beam = Vector3D::Normalized(to_target);
      rotation = AimBodyRotation(beam, ResolveAimUp(beam, state), body_direction, change.bank);
    }
    // Tested with the final rotation, so running out of rounds is reported as well. Without a
    // target, converged keeps its default of true.
    const Vector3D beam = rotation.TransformVector(BodyBeamFrame(body_direction).forward);
    pose.converged = PointsAt(beam, *change.target - lens());
  }
  pose.lens_world = lens();
  pose.base_world = pose.lens_world + base_from_lens();
  pose.body_rotation = rotation;
  pose.axis_dir = axis.direction;
  return pose;
}

// Both builds are turned by the same aim, so only their geometry differs. If the new direction has
// no usable length, the anchor is returned unchanged with slid false.
LensAnchorSlide ProjectOntoOpticalAxis(const BeamFrame& aim, const AxisHoldBuildKey& before,
                                       const AxisHoldBuildKey& after, const Vector3D& lens_anchor) {
  const Matrix4x4 rotation = BodyRotationForFrame(aim, after.proj_dir);
  const auto axis = UnitVector(rotation.TransformVector(after.proj_dir), kShortest);
  if (!axis) return {.lens_world = lens_anchor};

  // Moving the lens by this vector would keep the base in place. Only its part along the axis is
  // used, so that the picture's line stays: for (3, 4, 0) and axis (0, 1, 0) the anchor slides 4,
  // and 3 is left to the body.
  const Vector3D moved =
      BodyRotationForFrame(aim, before.proj_dir).TransformVector(before.base_pivot) -
      rotation.TransformVector(after.base_pivot);
  const double along = Dot(moved, *axis);
  return {.lens_world = lens_anchor + along * *axis,
          .axis_dir = *axis,
          .along = along,
          .across_left_to_body = Length(moved - along * *axis),
          .slid = true};
}

}  // namespace kavel
