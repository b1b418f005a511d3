// Fits the projection light to the picture. A light's cone is symmetric about its axis but a
// shifted picture is not, so the cone is either tilted towards the picture's centre, or widened
// around the lens axis with the slide off centre. Computes both cones, and the gate box and collar
// in front of the lamp. Uses the projection frame and ignores ProjectionParams::screen_width. Pure
// functions; thread-safe.
#pragma once

#include <array>

#include "engine/beam/projection.h"

namespace kavel {

// The cone's margin around the picture, and the maximum tangent of its half angle.
struct ConeLimits {
  double margin = 1.02;
  double cap = 11.43;  // 85 degrees
};

// Returns a frame with its Z axis along `direction`, upright relative to `up` and then rolled by
// `roll` radians. Returns the identity if the direction is shorter than 1e-10 or not finite.
Matrix4x4 LookAtMatrix(const Vector3D& direction, const Vector3D& up, double roll);

// The tilted cone with its beam along +Z, before the flip to the projection frame's -Z.
struct TiltedConeFrame {
  Vector3D x;
  Vector3D y;
  Vector3D z;
  double max_u = 0;
  double max_v = 0;
};
TiltedConeFrame FitTiltedConeFrame(const ProjectionParams& params, const ConeLimits& limits = {});

struct TiltedProjectionCone {
  Vector3D axis;     // unit vector from the lens to the picture's centre
  Vector3D tilt_x;   // right
  Vector3D tilt_y;   // up
  Vector3D tilt_z;   // opposite to the axis
  double max_u = 0;  // tangents of the half angles towards tilt_x and tilt_y
  double max_v = 0;
};
TiltedProjectionCone FitTiltedProjectionCone(const ProjectionParams& params,
                                             const ConeLimits& limits = {});

// Returns the scale that maps the picture's corners onto a gate at `clearance` along the tilted
// axis.
double ProjectionGateScale(const ProjectionParams& params, double clearance);

// Bottom left, bottom right, top right, top left. The corners are meaningless unless `valid` is
// set.
struct CollarCornerSet {
  bool valid = false;
  std::array<Vector3D, 4> corners;
};

// Returns the collar around the gate, `collar_margin` times as wide as the tilted cone. Invalid if
// a picture corner is not in front of the lens along the tilted axis.
CollarCornerSet CollarCorners(const ProjectionParams& params, double clearance,
                              double collar_margin = 1.1);

// Returns the half-angle tangent of a cone about the lens axis that contains the shifted picture.
double FitUntiltedConeTangent(const ProjectionParams& params, const ConeLimits& limits = {});

// The square window that the untilted cone lights, centred on the lens axis: its side in picture
// widths, and its left and top edges as fractions of the picture, measured from the picture's left
// and top edges.
struct GoboWindowFit {
  double cone_tangent = 0;
  double side = 0;
  double u0 = 0;
  double v0 = 0;
};
GoboWindowFit UntiltedGoboWindow(const ProjectionParams& params);

// Returns the scale at which a gate box is at least `base` deep.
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

// Returns the distance in metres from the lamp to the shadow gate for a scene extending
// `scene_reach` metres. Quantised in steps from 0.02 to 0.25, so that small scene edits do not
// change it.
double ShadowGateClearanceFor(double scene_reach);

}  // namespace kavel
