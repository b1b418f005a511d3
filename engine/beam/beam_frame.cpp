/*
 * Builds frames from cross products and turns them into rotations. The other functions rest on
 * MakeBeamFrame: BodyBeamFrame gives it a reference that is not parallel to the body's direction,
 * BodyRotationForFrame carries that frame onto a target, and BankAngleFromFrame measures against
 * the frame without bank.
 */
#include "engine/beam/beam_frame.h"

#include "engine/math/unit_vector.h"

namespace kavel {

BeamFrame MakeBeamFrame(const Vector3D& direction, const Vector3D& up_reference, double bank) {
  const auto forward = UnitVector(direction, 1e-10);
  if (!forward) return {};

  auto level = UnitVector(Cross(*forward, up_reference), 1e-6);
  if (!level) {
    // The substitute axis must not be nearly parallel to the direction either. A direction of (0,
    // 0, 1) takes X and gets (0, 1, 0) as its right vector.
    const bool off_x = std::fabs(forward->x) < 0.9;
    const Vector3D axis = off_x ? Vector3D{1, 0, 0} : Vector3D{0, 0, 1};
    level = Vector3D::Normalized(Cross(*forward, axis));
  }
  const Vector3D right = *level;
  const Vector3D up = Vector3D::Normalized(Cross(right, *forward));
  if (bank == 0) return {*forward, right, up};

  const double c = std::cos(bank), s = std::sin(bank);
  return {*forward, c * right - s * up, c * up + s * right};
}

Vector3D BeamUpReference(const Vector3D& direction) {
  const double level = direction.x * direction.x + direction.y * direction.y;
  // Relative to the squared length, so that scaling the direction does not change the choice.
  if (level > 1e-12 * SquaredLength(direction)) return {0, 0, 1};
  return {0, direction.z >= 0 ? 1.0 : -1.0, 0};
}

BeamFrame BodyBeamFrame(const Vector3D& body_direction) {
  return MakeBeamFrame(body_direction, BeamUpReference(body_direction), 0);
}

Matrix4x4 BodyRotationForFrame(const BeamFrame& target, const Vector3D& body_direction) {
  const BeamFrame body = BodyBeamFrame(body_direction);
  // Each column is the image of one body axis: its components along the body's right, up and
  // forward, laid along the target's vectors.
  const auto column = [&target](double right, double up, double forward) {
    return right * target.right + up * target.up + forward * target.forward;
  };
  return Matrix4x4::FromBasis({}, column(body.right.x, body.up.x, body.forward.x),
                              column(body.right.y, body.up.y, body.forward.y),
                              column(body.right.z, body.up.z, body.forward.z));
}

Matrix4x4 AimBodyRotation(const Vector3D& beam_direction, const Vector3D& world_up,
                          const Vector3D& body_direction, double bank) {
  return BodyRotationForFrame(MakeBeamFrame(beam_direction, world_up, bank), body_direction);
}

double BankAngleFromFrame(const BeamFrame& actual, const Vector3D& level_up) {
  const BeamFrame level = MakeBeamFrame(actual.forward, level_up, 0);
  // MakeBeamFrame sets right to cos(bank) * level.right - sin(bank) * level.up, hence the minus
  // sign.
  return std::atan2(-Dot(actual.right, level.up), Dot(actual.right, level.right));
}

}  // namespace kavel
