/*
 * Converts points, directions and frames by swapping Y and Z, and scales points only. The matrix
 * functions are built from these vector conversions and differ in which axes they reorder or
 * negate, so a change to one direction of a pair needs the same change in its opposite.
 */
#include "plugin/base/frame_conversions.h"

#include <cmath>

namespace kavel {

double LengthParameter(double metres) {
  // Rounds at the sixth decimal of the centimetre value: 1.23456789123 m gives 123.456789.
  return std::round(metres * kHostUnitsPerMetre * 1e6) / 1e6;
}

double MetresOf(const host::BaseContainer& parameters, const Param<double>& length) {
  return Get(parameters, length) / kHostUnitsPerMetre;
}

Vector3D ToDreulPoint(const host::Vector& point) {
  return ToDreulDir(point) * kMetresPerHostUnit;
}

Vector3D ToDreulDir(const host::Vector& direction) {
  // The swap is its own inverse, so FromDreulDir does the same: (1, 2, 3) becomes (1, 3, 2) and
  // back.
  return {direction.x, direction.z, direction.y};
}

host::Vector FromDreulPoint(const Vector3D& point) {
  return FromDreulDir(point) * kHostUnitsPerMetre;
}

host::Vector FromDreulDir(const Vector3D& direction) {
  return {direction.x, direction.z, direction.y};
}

Matrix4x4 HostMatrixToDreulFrame(const host::Matrix& m) {
  return Matrix4x4::FromBasis(ToDreulPoint(m.off), ToDreulDir(m.v1), ToDreulDir(m.v2),
                              ToDreulDir(m.v3));
}

host::Matrix DreulFrameToHostMatrix(const Matrix4x4& m) {
  host::Matrix frame = DreulRotationToHostMatrix(m);
  frame.off = FromDreulPoint(m.Translation());
  return frame;
}

host::Matrix DreulRotationToHostMatrix(const Matrix4x4& m) {
  return {{}, FromDreulDir(m.AxisX()), FromDreulDir(m.AxisY()), FromDreulDir(m.AxisZ())};
}

Matrix4x4 HostTurnToDreul(const host::Matrix& m) {
  // v3 goes before v2 because the engine's second axis corresponds to the host's third. This way
  // the identity stays the identity.
  return Matrix4x4::FromBasis({}, ToDreulDir(m.v1), ToDreulDir(m.v3), ToDreulDir(m.v2));
}

host::Matrix DreulTurnToHost(const Matrix4x4& m) {
  return {{}, FromDreulDir(m.AxisX()), FromDreulDir(m.AxisZ()), FromDreulDir(m.AxisY())};
}

BeamFrame HostMatrixToBeamFrame(const host::Matrix& m) {
  // BeamFrameToHostMatrix negates the same two axes, so the two functions undo each other.
  return {.forward = ToDreulDir(-m.v3), .right = ToDreulDir(-m.v1), .up = ToDreulDir(m.v2)};
}

host::Matrix BeamFrameToHostMatrix(const BeamFrame& frame) {
  return {{}, FromDreulDir(-frame.right), FromDreulDir(frame.up), FromDreulDir(-frame.forward)};
}

host::Matrix BeamFrameToAimMatrix(const BeamFrame& frame) {
  return {{}, FromDreulDir(frame.right), FromDreulDir(frame.up), FromDreulDir(frame.forward)};
}

}  // namespace kavel
