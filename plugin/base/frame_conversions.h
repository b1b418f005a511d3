// Between the host's convention (centimetres, Y up) and the engine's (metres, Z up). Y and Z change
// places, which mirrors: a right-handed frame of one is a left-handed frame of the other.
// Any thread.
#pragma once

#include "engine/beam/beam_frame.h"
#include "host/values/container.h"
#include "host/values/matrix.h"

namespace kavel {

inline constexpr double kMetresPerHostUnit = 0.01;
inline constexpr double kHostUnitsPerMetre = 100;

// A length in metres as a parameter: centimetres without the noise behind the sixth decimal.
double LengthParameter(double metres);
// The length that a parameter holds, in metres.
double MetresOf(const host::BaseContainer& parameters, std::int32_t id);

Vector3D ToDreulPoint(const host::Vector& point);
Vector3D ToDreulDir(const host::Vector& direction);
host::Vector FromDreulPoint(const Vector3D& point);
host::Vector FromDreulDir(const Vector3D& direction);

// A frame in space. The axes keep their order and their lengths.
Matrix4x4 HostMatrixToDreulFrame(const host::Matrix& m);
host::Matrix DreulFrameToHostMatrix(const Matrix4x4& m);
// The same without the origin.
host::Matrix DreulRotationToHostMatrix(const Matrix4x4& m);

// How a thing is turned: what moves its x axis to `v1` in one convention does so in the other. The
// second and the third axis change places for that. Without an origin.
Matrix4x4 HostTurnToDreul(const host::Matrix& m);
host::Matrix DreulTurnToHost(const Matrix4x4& m);

// The frame of a projector's beam, which the host keeps as {-right, up, -forward}.
BeamFrame HostMatrixToBeamFrame(const host::Matrix& m);
// With its origin at 0.
host::Matrix BeamFrameToHostMatrix(const BeamFrame& frame);

}  // namespace kavel
