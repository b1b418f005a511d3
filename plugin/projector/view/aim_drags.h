// The drags that move a projector or its target through the scene. Each starts from the projector
// as it stands, with its hold mode already set. Main thread.
#pragma once

#include <memory>
#include <optional>

#include "host/viewport/view.h"
#include "plugin/projector/view/drag.h"

namespace kavel {

struct MoveOptions {
  std::optional<host::Vector> axis;  // in the world; without one the move is parallel to the view
  bool leave_copy = false;
};

// Moves the lens. The target stays, unless Shift is held. A free projector keeps its picture.
std::unique_ptr<Drag> BeginBodyDrag(const Placement& placement, const host::BaseDraw& view,
                                    const MoveOptions& options);
// Moves lens and target together. The lens must be anchored.
std::unique_ptr<Drag> BeginAxisCentreDrag(const Placement& placement, const host::BaseDraw& view,
                                          const MoveOptions& options);
// Moves the target from the world point `start`, and turns the projector about its lens.
std::unique_ptr<Drag> BeginTargetDrag(const host::BaseObject& object, const host::Vector& start,
                                      const host::BaseDraw& view);

}  // namespace kavel
