/*
 * Reduces camera, lens and frame to a centre and a scale, which the conversions share. A parallel
 * view puts a fixed depth in place of the point's own, so CameraToScreen and PixelSize serve both
 * kinds.
 */
#include "host/viewport/projection.h"

namespace host {
namespace {

// A parallel view is as wide as a perspective one at this depth.
constexpr double kParallelDepth = 1000;

}  // namespace

Projection::Projection(const Matrix& camera, const CameraLens& lens, const ViewFrame& frame,
                       bool parallel)
    : camera_(WithUnitAxes(camera)),
      to_camera_(Inverse(camera_)),
      parallel_(parallel),
      middle_x_(frame.left + frame.Width() * (0.5 - lens.offset_x)),
      middle_y_(frame.top + frame.Height() * (0.5 - lens.offset_y)),
      scale_(frame.Width() * lens.focus / lens.aperture) {}

Vector Projection::CameraToScreen(const Vector& point) const {
  const double depth = parallel_ ? kParallelDepth : point.z;
  if (depth == 0) return {middle_x_, middle_y_, 0};
  // Depth comes back unchanged, also in a parallel view, so that ScreenToWorld can undo this.
  return {middle_x_ + scale_ * point.x / depth, middle_y_ - scale_ * point.y / depth, point.z};
}

Vector Projection::ScreenToWorld(const Vector& place) const {
  const double size = PixelSize(place.z);
  return camera_ * Vector((place.x - middle_x_) * size, (middle_y_ - place.y) * size, place.z);
}

Ray Projection::RayThrough(double x, double y) const {
  // The perspective direction is left unnormalised: its forward part is 1, so the distance along
  // it equals the depth.
  const Vector sideways =
      (camera_.v1 * (x - middle_x_) + camera_.v2 * (middle_y_ - y)) * PixelSize(1);
  return parallel_ ? Ray{camera_.off + sideways, camera_.v3}
                   : Ray{camera_.off, camera_.v3 + sideways};
}

double Projection::PixelSize(double depth) const {
  return (parallel_ ? kParallelDepth : depth) / scale_;
}

}  // namespace host
