// A drag of one of a projector's handles. Each kind is a class that holds its state from the
// press. Escape is the host's undo. Main thread.
#pragma once

#include "engine/math/vector3d.h"
#include "plugin/projector/placement/placement.h"

namespace kavel {

// The handles are numbered like the ways of holding a projector that they start.
using Handle = HoldMode;
inline constexpr Handle kBodyHandle = HoldMode::kNone;

struct DragStep {
  const Placement& placement;
  RecordCache& cache;
  Point2 moved;        // the pointer's movement since the press, in pixels
  bool shift = false;  // the key is held
};

class Drag {
 public:
  virtual ~Drag() = default;

  virtual void Move(const DragStep& step) = 0;
  virtual void End() {}
};

}  // namespace kavel
