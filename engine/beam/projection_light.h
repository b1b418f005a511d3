// Fits for the projection light. A light's cone is symmetric about its axis and a shifted picture
// is not, so the cone is either tilted towards the picture's centre, or kept on the lens axis and
// wide enough, with the slide off centre in its window. Here are both cones, and the gate box with
// its collar in front of the lamp. In the projection frame; the screen width of ProjectionParams
// does not count here. Pure functions; safe on any thread.
#pragma once

#include <array>

#include "engine/beam/projection.h"

namespace kavel {

// How much wider than the picture a cone is made, and the largest tangent of its half angle.
struct ConeLimits {
  double margin = 1.02;
  double cap = 11.43;
};

// A frame whose Z axis runs along `direction`, with `up` above it, then rolled by `roll` radians.
// The identity for a direction that is shorter than 1e-10 or not finite.
Matrix4x4 LookAtMatrix(const Vector3D& direction, const Vector3D& up, double roll);

// The tilted cone while its beam runs along +Z, not yet -Z as in the projection frame.
struct TiltedConeFrame {
  Vector3D x;
  Vector3D y;
  Vector3D z;
  double max_u = 0;
  double max_v = 0;
};
TiltedConeFrame FitTiltedConeFrame(const ProjectionParams& params, const ConeLimits& limits = {});

struct TiltedProjectionCone {
  Vector3D axis;     // unit, from the lens to the picture's centre
  Vector3D tilt_x;   // right
  Vector3D tilt_y;   // up
  Vector3D tilt_z;   // against the axis
  double max_u = 0;  // tangents of the half angles towards tilt_x and tilt_y
  double max_v = 0;
};
TiltedProjectionCone FitTiltedProjectionCone(const ProjectionParams& params,
                                             const ConeLimits& limits = {});

// The scale that brings the picture's corners onto a gate at `clearance` along the tilted axis.
double ProjectionGateScale(const ProjectionParams& params, double clearance);

// Bottom left, bottom right, top right, top left. Without `valid` the corners carry no meaning.
struct CollarCornerSet {
  bool valid = false;
  std::array<Vector3D, 4> corners;
};

// The collar around the gate, `collar_margin` times as wide as the tilted cone. Not valid when a
// corner of the picture does not lie before the lens along the tilted axis.
CollarCornerSet CollarCorners(const ProjectionParams& params, double clearance,
                              double collar_margin = 1.1);

// The tangent of the half angle of a cone about the lens axis that holds the shifted picture.
double FitUntiltedConeTangent(const ProjectionParams& params, const ConeLimits& limits = {});

// The square window about the lens axis that the untilted cone lights: its side in picture widths,
// and its left and top edge as a part of the picture from the picture's left and top edge.
struct GoboWindowFit {
  double cone_tangent = 0;
  double side = 0;
  double u0 = 0;
  double v0 = 0;
};
GoboWindowFit UntiltedGoboWindow(const ProjectionParams& params);

// The scale at which a gate box is at least `base` deep.
double OpenBoxCacheScale(double throw_ratio, double base);

// The gate box: a scaled copy of the picture's frustum, in the unit of `clearance`.
struct GateBoxExtents {
  double scale = 0;
  double width = 0;
  double height = 0;
  double depth = 0;
  double offset_right = 0;
  double offset_up = 0;
};
GateBoxExtents OpenBoxCacheExtents(const ProjectionParams& params, double clearance);

// Metres between the lamp and the shadow gate in a scene that reaches `scene_reach` metres: steps
// from 0.02 to 0.25, so that small changes of the scene leave it alone.
double ShadowGateClearanceFor(double scene_reach);

}  // namespace kavel
