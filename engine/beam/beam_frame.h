// Beam frames: where a beam points, and where its picture's right and top are. They turn a
// projector's body so that its own projection direction lies along a beam. Right-handed, Z up;
// only directions count. Pure functions; safe on any thread.
#pragma once

#include "engine/math/matrix4x4.h"

namespace kavel {

// Unit vectors square to each other: up = right x forward.
struct BeamFrame {
  Vector3D forward = {0, -1, 0};
  Vector3D right = {-1, 0, 0};
  Vector3D up = {0, 0, 1};

  friend bool operator==(const BeamFrame&, const BeamFrame&) = default;
};

// The frame along `direction` with its picture upright under `up_reference` and then rolled by
// `bank` radians. The default frame for a direction that is shorter than 1e-10 or not finite;
// a fixed axis stands in for an up reference that is parallel to the direction.
BeamFrame MakeBeamFrame(const Vector3D& direction, const Vector3D& up_reference, double bank);

// The up reference that a body's projection direction implies: Z, or Y for a vertical one.
Vector3D BeamUpReference(const Vector3D& direction);

// A body's own frame, for its projection direction.
BeamFrame BodyBeamFrame(const Vector3D& body_direction);

// The rotation that turns a body's own frame into `target`.
Matrix4x4 BodyRotationForFrame(const BeamFrame& target, const Vector3D& body_direction);

// The same for the frame that MakeBeamFrame gives a beam.
Matrix4x4 AimBodyRotation(const Vector3D& beam_direction, const Vector3D& world_up,
                          const Vector3D& body_direction, double bank);

// The bank with which MakeBeamFrame makes `actual` from `level_up`, in [-pi, pi].
double BankAngleFromFrame(const BeamFrame& actual, const Vector3D& level_up);

}  // namespace kavel
