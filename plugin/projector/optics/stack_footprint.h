// The machines of a stack with the lens shift that each needs. Any thread. Centimetres.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "engine/beam/projection.h"
#include "plugin/projector/parameters/rig_settings.h"

namespace kavel {

struct StackFootprintUnit {
  std::int32_t row = 0;
  std::int32_t column = 0;
  host::Vector offset;  // from the rig's centre, across the beam: x to the left, y up
  Point2 shift;         // image widths
  Point2 residual;      // the part of the needed shift that the lens cannot reach
};

// Row by row; empty for a single machine. `width` is that of the common picture.
std::vector<StackFootprintUnit> FitStackFootprint(const host::BaseContainer& data,
                                                  const ProjectorSettings* record,
                                                  const RigSettings& rig, bool rig_fits,
                                                  double width);

// Top left, top right, bottom right, bottom left, in the axes of the beam. These are
// the engine's projection frame with x mirrored.
using HostCorners = std::array<host::Vector, 4>;

HostCorners HostRectCorners(const ProjectedRect& rect);

// The corners of the picture of the machine at `apex` in the plane of the common picture: `shared`,
// unless the machine falls short of it and the plane is in front of the machine.
HostCorners StackUnitCone(const host::Vector& apex, const HostCorners& shared, bool falls_short,
                          const ProjectionParams& params, double plane_distance);

}  // namespace kavel
