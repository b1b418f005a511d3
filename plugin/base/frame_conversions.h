// Conversions between the host's convention (centimetres, Y up) and the engine's (metres, Z up).
// Swapping Y and Z mirrors space: a right-handed frame in one is left-handed in the other. Any
// thread.
#pragma once

#include "engine/beam/beam_frame.h"
#include "engine/math/units.h"
#include "host/values/matrix.h"
#include "plugin/base/param.h"

namespace kavel {

inline constexpr double kMetresPerHostUnit = kMetresPerCentimetre;
inline constexpr double kHostUnitsPerMetre = kCentimetresPerMetre;

inline double CentimetresAsMetres(double length) {
  return length / kHostUnitsPerMetre;
}

// Converts metres to a parameter value: centimetres, rounded to six decimals.
double LengthParameter(double metres);
// Reads a length parameter and returns it in metres.
double MetresOf(const host::BaseContainer& parameters, const Param<double>& length);

Vector3D ToDreulPoint(const host::Vector& point);
Vector3D ToDreulDir(const host::Vector& direction);
host::Vector FromDreulPoint(const Vector3D& point);
host::Vector FromDreulDir(const Vector3D& direction);

// Converts a coordinate frame. The axes keep their order and their lengths.
Matrix4x4 HostMatrixToDreulFrame(const host::Matrix& m);
host::Matrix DreulFrameToHostMatrix(const Matrix4x4& m);
// The same without the translation.
host::Matrix DreulRotationToHostMatrix(const Matrix4x4& m);

// Converts a rotation, so that it has the same physical effect in both conventions. This also swaps
// the second and third axes. The translation is dropped.
Matrix4x4 HostTurnToDreul(const host::Matrix& m);
host::Matrix DreulTurnToHost(const Matrix4x4& m);

// The frame of a projector's beam, which the host keeps as {-right, up, -forward}.
BeamFrame HostMatrixToBeamFrame(const host::Matrix& m);
// The result has no translation.
host::Matrix BeamFrameToHostMatrix(const BeamFrame& frame);
// The frame of a camera or light that looks along the beam: {right, up, forward}, origin at 0.
host::Matrix BeamFrameToAimMatrix(const BeamFrame& frame);

}  // namespace kavel
