// Keeps the optical axis in place when another lens or body moves the point where the light leaves.
// Any thread that may use the object. Centimetres.
#pragma once

#include <optional>

#include "plugin/projector/placement/placement.h"

namespace kavel {

// After an automatic lens switch, before the next build: moves the object so that the body's base
// stays and the new lens lies on the old axis.
void HoldAxisOnBuildChange(const Placement& placement, const ProjectorSettings& record);

// During a build with the key `after`: slides an anchored lens along the axis instead.
// `base_point_valid` says that the key's position is a real base point.
void HoldAnchorOnBuildChange(const Placement& placement, const RebuildKey& after,
                             bool base_point_valid);

struct AnchorSlide {
  host::Vector anchor;
  host::Vector axis;  // unit
  double along = 0;   // how far the anchor slid
  double across = 0;  // the rest of the base's displacement, which the body takes
};
// `aim` is the beam frame in the axes of `world`. Nullopt for a degenerate axis.
std::optional<AnchorSlide> SlideLensAnchorOnBuildChange(const host::Matrix& world,
                                                        const host::Matrix& aim,
                                                        const RebuildKey& before,
                                                        const RebuildKey& after,
                                                        const host::Vector& anchor);

}  // namespace kavel
