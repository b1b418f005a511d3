// Runs the projector's own optics on a scratch object and reports what it wrote. Main thread.
#pragma once

#include "calculations/optics/optics_context.h"

namespace kavel {

// Returns the container of a new projector after the optics update has run with `parameters`.
host::BaseContainer ReplayOpticsUpdate(const host::BaseContainer& parameters,
                                       const ProjectorSettings& record, bool dragging);

// Both take a request with "context" and "inputs". The second reports only the wanted width and the
// illuminance.
Json RecalculateOptics(const Json& request);
Json SolveLuxTarget(const Json& request);

// What typing a distance does to a projector. Centimetres.
struct DistanceEdit {
  bool measured = true;  // the projector aims at the target
  host::Vector lens;
  host::Vector target;
  double current = 0;
  double wanted = 0;
};

struct DistanceMove {
  bool changes = false;
  double distance = 0;  // after the edit
  host::Vector move;
  double axis_fraction = 0;  // of the way from the lens to the target
};

DistanceMove PlanDistanceMove(const DistanceEdit& edit);

}  // namespace kavel
