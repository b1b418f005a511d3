/*
 * Computes where a picture lies at a distance from the lens. Centred places the centre on the
 * shifted beam line; ProjectedRectAt then adds a size that grows with distance, and
 * ProjectedScreenAt a fixed one. ImagePoint carries the growing picture into the world. The
 * lens-change and stacked-unit functions instead derive a picture width first and scale the shifts
 * and the aspect by it.
 */
#include "engine/beam/projection.h"

#include <algorithm>

namespace kavel {
namespace {

ProjectedRect Centred(const ProjectionParams& params, double distance) {
  ProjectedRect rect{.distance = distance};
  const double nominal = params.screen_width * params.throw_ratio;
  // The shift grows linearly from the lens. With a width of 4, a throw ratio of 2 and a shift of
  // 0.5, the nominal distance is 8 and the centre at distance 4 is 4 / 8 * 4 * 0.5 = 1.
  if (nominal > 0 && distance > 0) {
    rect.centre_x = distance / nominal * params.screen_width * params.shift_h;
    rect.centre_y = distance / nominal * params.screen_width * params.shift_v;
  }
  return rect;
}

ProjectedRect PictureOfWidth(const ProjectionParams& params, double width, double distance) {
  return {width * params.shift_h, width * params.shift_v, width / 2, width * params.aspect / 2,
          distance};
}

}  // namespace

ProjectedRect ProjectedRectAt(const ProjectionParams& params, double distance) {
  ProjectedRect rect = Centred(params, distance);
  const double nominal = params.screen_width * params.throw_ratio;
  if (nominal > 0) {
    rect.half_extent_x = distance * params.screen_width * 0.5 / nominal;
    rect.half_extent_y = distance * params.screen_width * params.aspect * 0.5 / nominal;
  }
  return rect;
}

ProjectedRect ProjectedScreenAt(const ProjectionParams& params, double distance) {
  ProjectedRect rect = Centred(params, distance);
  // Only the centre depends on the distance here: at half the nominal distance the offset is
  // halved but the size is not.
  rect.half_extent_x = params.screen_width / 2;
  rect.half_extent_y = params.screen_width * params.aspect / 2;
  return rect;
}

PictureCorners ProjectedRectCorners(const ProjectedRect& rect) {
  const double left = rect.centre_x - rect.half_extent_x;
  const double right = rect.centre_x + rect.half_extent_x;
  const double top = rect.centre_y + rect.half_extent_y;
  const double bottom = rect.centre_y - rect.half_extent_y;
  const double z = -rect.distance;
  return {{{left, top, z}, {right, top, z}, {right, bottom, z}, {left, bottom, z}}};
}

Vector3D ImagePoint(const Vector3D& origin, const BeamFrame& directions,
                    const ProjectionParams& params, double distance, const Point2& uv) {
  const ProjectedRect rect = ProjectedRectAt(params, distance);
  // The factor 2 makes uv = 0.5 land on the edge, because the extents are halves.
  const double x = rect.centre_x + 2 * uv.x * rect.half_extent_x;
  const double y = rect.centre_y + 2 * uv.y * rect.half_extent_y;
  return origin + x * directions.right + y * directions.up + distance * directions.forward;
}

std::array<ProjectedRect, 2> LensChangeFrames(const ProjectionParams& params,
                                              const LensChange& change) {
  const auto frame = [&](double throw_ratio) {
    if (change.hold_distance) {
      // Holding a distance of 6, throw ratios of 1.5 and 2 give widths of 4 and 3. The lower bound
      // prevents a division by zero.
      return PictureOfWidth(params, change.distance / std::max(0.001, throw_ratio),
                            change.distance);
    }
    // With the width held at 4, the same ratios give distances of 6 and 8 instead.
    return PictureOfWidth(params, params.screen_width, throw_ratio * params.screen_width);
  };
  return {frame(change.tr_min), frame(change.tr_max)};
}

FrustumCorners ShiftedFrustumCornersAtDepth(const Vector3D& apex, const PictureCorners& shared,
                                            bool falls_short, const ProjectionParams& params,
                                            double plane_distance) {
  if (!falls_short) return {true, shared};
  // The plane is at z = -plane_distance, so an apex at z = -1 and a plane at 5 leave a depth of 4.
  const double depth = plane_distance + apex.z;
  if (!(depth > 1e-9)) return {false, shared};

  const double width = depth / std::max(1e-6, params.throw_ratio);
  const auto corner = [&](double side_x, double side_y) {
    return Vector3D{apex.x + width * (params.shift_h + side_x * 0.5),
                    apex.y + width * (params.shift_v + side_y * params.aspect / 2),
                    -plane_distance};
  };
  // Must keep the order of PictureCorners, since callers get either these corners or the shared
  // ones.
  return {true, {corner(-1, 1), corner(1, 1), corner(1, -1), corner(-1, -1)}};
}

}  // namespace kavel
