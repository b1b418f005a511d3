// Keeps the optical axis of a projector when its build changes: the engine's axis hold for values
// of the host. Any thread.
#pragma once

#include <optional>

#include "engine/beam/axis_hold.h"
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
  host::Vector base;  // where the base stands in the world
  RebuildKey after;
  std::optional<host::Vector> target;
  AimState aim_state;  // in the engine's convention
  double roll = 0;     // radians
};

struct RebuildPose {
  host::Vector lens;
  host::Vector base;
  host::Vector axis;  // unit
  host::Matrix body;  // the body's turn, without an origin
  bool converged = false;
};

RebuildPose KeepAxisOnRebuild(const AxisRebuild& rebuild);

}  // namespace kavel
