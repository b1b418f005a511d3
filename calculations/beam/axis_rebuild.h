// The axis hold with host types, whose conversions affect the last digits of its results.
// Thread-safe. Centimetres.
#pragma once

#include <optional>

#include "calculations/beam/axis_hold.h"
#include "host/values/matrix.h"

namespace kavel {

// Where a build's base lies from its lens, and the direction in which the body projects. In the
// body's own coordinates.
struct RebuildKey {
  host::Vector position;
  host::Vector direction;
};

struct AxisRebuild {
  host::Matrix beam;  // the beam's frame in the world
  RebuildKey before;
  host::Vector base;  // the base's position in the world
  RebuildKey after;
  std::optional<host::Vector> target;
  AimState aim_state;  // in the engine's convention
  double roll = 0;     // radians
};

struct RebuildPose {
  host::Vector lens;
  host::Vector base;
  host::Vector axis;  // unit vector
  host::Matrix body;  // the body's rotation, without translation
  bool converged = false;
};

RebuildPose KeepAxisOnRebuild(const AxisRebuild& rebuild);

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
