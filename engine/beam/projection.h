// The picture that a projector throws, as rectangles, corners and points. In the projection frame
// the lens is at the origin, the beam runs along -Z, +X is the picture's right and +Y its top, seen
// from behind the projector. Results come in the caller's unit of length. Pure functions; safe on
// any thread.
#pragma once

#include <array>

#include "engine/beam/beam_frame.h"

namespace kavel {

// Both lens shifts are the offset of the picture's centre from the optical axis in picture widths.
struct ProjectionParams {
  double throw_ratio = 0;   // distance / picture width
  double aspect = 0;        // picture height / width
  double screen_width = 0;  // nominal width; times the throw ratio it is the nominal distance
  double shift_h = 0;
  double shift_v = 0;
};

// A rectangle in the plane z = -distance.
struct ProjectedRect {
  double centre_x = 0;
  double centre_y = 0;
  double half_extent_x = 0;
  double half_extent_y = 0;
  double distance = 0;

  friend bool operator==(const ProjectedRect&, const ProjectedRect&) = default;
};

// Top left, top right, bottom right, bottom left.
using PictureCorners = std::array<Vector3D, 4>;

// The throw ratio or the aspect where a formula divides by it: 1 for a value that is not above 0.
constexpr double OneUnlessPositive(double value) {
  return value > 0 ? value : 1;
}

// The picture at `distance`; a point on the axis when the nominal distance is not above 0.
ProjectedRect ProjectedRectAt(const ProjectionParams& params, double distance);

// The nominal screen, which keeps its size, at `distance`.
ProjectedRect ProjectedScreenAt(const ProjectionParams& params, double distance);

PictureCorners ProjectedRectCorners(const ProjectedRect& rect);

// The world point of picture coordinates `uv`, -0.5 to 0.5 from the left and the bottom edge, for a
// projector at `origin`. The three directions are taken as they are.
Vector3D ImagePoint(const Vector3D& origin, const BeamFrame& directions,
                    const ProjectionParams& params, double distance, const Point2& uv);

struct LensChange {
  bool hold_distance = false;  // else the screen width is held
  double tr_min = 0;
  double tr_max = 0;
  double distance = 0;  // the one that is held
};

// How the picture changes over a lens's zoom range: the frames for `tr_min` and for `tr_max`.
std::array<ProjectedRect, 2> LensChangeFrames(const ProjectionParams& params,
                                              const LensChange& change);

struct FrustumCorners {
  bool valid = false;
  PictureCorners corners;
};

// The corners of one unit of a stack in the plane z = -plane_distance. A unit whose own picture
// `falls_short` of the stack's screen has its own, from its `apex`; the others have the `shared`
// ones. Not valid, with the shared corners, when the plane does not lie before the apex.
FrustumCorners ShiftedFrustumCornersAtDepth(const Vector3D& apex, const PictureCorners& shared,
                                            bool falls_short, const ProjectionParams& params,
                                            double plane_distance);

}  // namespace kavel
