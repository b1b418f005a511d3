// Keeps a projector's optical axis fixed when it is rebuilt: the engine's axis hold, adapted to
// host types. Any thread.
#pragma once

#include <optional>

#include "engine/beam/axis_hold.h"
#include "host/values/matrix.h"
#include "plugin/projector/parameters/records.h"

namespace kavel {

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
