// Keeps a projector's optical axis fixed when it is rebuilt: the engine's axis hold, adapted to
// host types. Any thread.
#pragma once

#include <optional>

#include "engine/beam/axis_hold.h"
#include "host/values/matrix.h"

namespace kavel {

// The offset of a build's base from its lens, and the direction in which the body projects, both in
// body coordinates.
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

}  // namespace kavel
