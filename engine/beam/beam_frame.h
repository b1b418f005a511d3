// Beam frames: a beam's direction and its picture's right and up vectors. Used to rotate a
// projector body so that its projection direction lies along a beam. Right-handed, Z up; positions
// are ignored. Pure functions; thread-safe.
#pragma once

#include "engine/math/matrix4x4.h"

namespace kavel {

// Orthonormal vectors: up = right x forward.
struct BeamFrame {
  Vector3D forward = {0, -1, 0};
  Vector3D right = {-1, 0, 0};
  Vector3D up = {0, 0, 1};

  friend bool operator==(const BeamFrame&, const BeamFrame&) = default;
};

// Returns the frame along `direction`, upright relative to `up_reference` and then rolled by `bank`
// radians. Returns the default frame if the direction is shorter than 1e-10 or not finite. A fixed
// axis replaces an up reference that is parallel to the direction.
BeamFrame MakeBeamFrame(const Vector3D& direction, const Vector3D& up_reference, double bank);

// Returns the up reference for a body's projection direction: Z, or Y if the direction is vertical.
Vector3D BeamUpReference(const Vector3D& direction);

// Returns the body-space frame for a projection direction.
BeamFrame BodyBeamFrame(const Vector3D& body_direction);

// Returns the rotation that maps a body's own frame onto `target`.
Matrix4x4 BodyRotationForFrame(const BeamFrame& target, const Vector3D& body_direction);

// Like BodyRotationForFrame, with the target frame built by MakeBeamFrame.
Matrix4x4 AimBodyRotation(const Vector3D& beam_direction, const Vector3D& world_up,
                          const Vector3D& body_direction, double bank);

// Returns the bank angle, in [-pi, pi], for which MakeBeamFrame produces `actual` from `level_up`.
double BankAngleFromFrame(const BeamFrame& actual, const Vector3D& level_up);

}  // namespace kavel
