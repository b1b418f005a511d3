/*
 * Works out the place and lens shift of every machine in a stack, and carries picture corners
 * between the host's axes and the engine's. FitStackFootprint pairs the shifts that the solver
 * finds with each machine's offset in the grid. The two corner functions leave the geometry to the
 * engine and mirror x on the way in or out.
 */
#include "plugin/projector/optics/stack_footprint.h"

#include <algorithm>

#include "engine/placement/rig_fit.h"
#include "plugin/projector/parameters/values.h"

namespace kavel {
namespace {

// Negating x is its own inverse: (2, 1, 5) becomes (-2, 1, 5), and MirroredToEngine turns it back.
host::Vector MirroredToHost(const Vector3D& point) {
  return {-point.x, point.y, point.z};
}

Vector3D MirroredToEngine(const host::Vector& point) {
  return {-point.x, point.y, point.z};
}

}  // namespace

std::vector<StackFootprintUnit> FitStackFootprint(const host::BaseContainer& data,
                                                  const ProjectorSettings* record,
                                                  const RigSettings& rig, bool rig_fits,
                                                  double width) {
  if (!rig.IsStacked()) return {};
  const std::vector<StackUnitShift> shifts = SolveStackUnitShifts(
      rig.Grid(), SlidePolygonForObject(data, record), rig_fits, width, StoredShift(data));
  std::vector<StackFootprintUnit> units;
  units.reserve(shifts.size());
  for (const StackUnitShift& unit : shifts) {
    const Point2 offset = TileOffset(rig.Grid(), unit.row, unit.column);
    units.push_back({.row = unit.row,
                     .column = unit.column,
                     .offset = {offset.x, offset.y, 0},
                     .shift = {unit.shift_h, unit.shift_v},
                     .residual = {unit.residual_h, unit.residual_v}});
  }
  return units;
}

HostCorners HostRectCorners(const ProjectedRect& rect) {
  // Mirroring swaps left and right.
  const PictureCorners corners = ProjectedRectCorners(rect);
  // Indices swap within the top pair and within the bottom pair, so the result still begins at the
  // top left as seen in the host's axes.
  return {MirroredToHost(corners[1]), MirroredToHost(corners[0]), MirroredToHost(corners[3]),
          MirroredToHost(corners[2])};
}

HostCorners StackUnitCone(const host::Vector& apex, const HostCorners& shared, bool falls_short,
                          const ProjectionParams& params, double plane_distance) {
  PictureCorners mirrored;
  // Unlike in HostRectCorners, the indices stay as they are: the mirroring on the way out undoes
  // this one, so the result keeps the order of `shared`.
  std::ranges::transform(shared, mirrored.begin(), MirroredToEngine);
  const FrustumCorners cone = ShiftedFrustumCornersAtDepth(MirroredToEngine(apex), mirrored,
                                                           falls_short, params, plane_distance);
  HostCorners corners;
  std::ranges::transform(cone.corners, corners.begin(), MirroredToHost);
  return corners;
}

}  // namespace kavel
