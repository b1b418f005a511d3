// The geometry of a projected picture: rectangles, corners and points. In the projection frame the
// lens is at the origin, the beam runs along -Z, +X is the picture's right and +Y its top, seen
// from behind the projector. Results are in the caller's length unit. Pure functions; thread-safe.
#pragma once

#include <array>

#include "engine/beam/beam_frame.h"

namespace kavel {

// Both lens shifts are the offset of the picture's centre from the optical axis in picture widths.
struct ProjectionParams {
  double throw_ratio = 0;   // distance / picture width
  double aspect = 0;        // picture height / width
  double screen_width = 0;  // nominal width; nominal distance = screen_width * throw_ratio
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

// Guards a division by the throw ratio or the aspect.
constexpr double OneUnlessPositive(double value) {
  return value > 0 ? value : 1;
}

// Returns the picture at `distance`; a point on the axis if the nominal distance is not positive.
ProjectedRect ProjectedRectAt(const ProjectionParams& params, double distance);

// Returns the screen rectangle at `distance`, keeping its nominal size.
ProjectedRect ProjectedScreenAt(const ProjectionParams& params, double distance);

PictureCorners ProjectedRectCorners(const ProjectedRect& rect);

// Returns the world position of picture coordinates `uv` (-0.5 to 0.5, left to right and bottom to
// top) for a projector at `origin`. `directions` is used without normalising.
Vector3D ImagePoint(const Vector3D& origin, const BeamFrame& directions,
                    const ProjectionParams& params, double distance, const Point2& uv);

struct LensChange {
  bool hold_distance = false;  // otherwise the screen width is held
  double tr_min = 0;
  double tr_max = 0;
  double distance = 0;  // used with hold_distance
};

// Returns the pictures at the two ends of a lens's zoom range, `tr_min` and `tr_max`.
std::array<ProjectedRect, 2> LensChangeFrames(const ProjectionParams& params,
                                              const LensChange& change);

struct FrustumCorners {
  bool valid = false;
  PictureCorners corners;
};

// Returns the corners of one stacked unit's picture in the plane z = -plane_distance. A unit whose
// picture `falls_short` of the stack's screen gets its own corners, projected from `apex`; other
// units get the `shared` corners. If the plane is not in front of the apex, the result is invalid
// and holds the shared corners.
FrustumCorners ShiftedFrustumCornersAtDepth(const Vector3D& apex, const PictureCorners& shared,
                                            bool falls_short, const ProjectionParams& params,
                                            double plane_distance);

}  // namespace kavel
