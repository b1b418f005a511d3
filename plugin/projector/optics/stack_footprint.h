// The machines of a stack with the lens shift that each needs. Any thread. Centimetres.
#pragma once

#include <cstdint>
#include <vector>

#include "plugin/projector/parameters/frame_settings.h"

namespace kavel {

struct StackFootprintUnit {
  std::int32_t row = 0;
  std::int32_t column = 0;
  host::Vector offset;  // from the rig's centre, in the axes of the projector's root
  Point2 shift;         // image widths
  Point2 residual;      // the part of the needed shift that the lens cannot reach
};

// Row by row; empty for a single machine. `width` is that of the common picture.
std::vector<StackFootprintUnit> FitStackFootprint(const host::BaseContainer& data,
                                                  const ProjectorSettings* record,
                                                  const FrameSettings& frame, bool rig_fits,
                                                  double width);

}  // namespace kavel
