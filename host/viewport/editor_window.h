// The window around a view, as a press handler sees it: the source of a modal drag. Main thread.
#pragma once

#include <cstdint>
#include <optional>

#include "host/system/input.h"

namespace host {

// Values of RESULT_CURSOR.
enum ViewCursor : std::int32_t {
  CURSOR_NORMAL = 0,
  CURSOR_CROSSHAIR = 4,
  CURSOR_MOVE = 13,
  CURSOR_TWO_WAY_ARROW = 18,
};

// In view pixels.
struct PointerMovement {
  double dx = 0;
  double dy = 0;
};

// Call MouseDragStart, then MouseDrag until it returns nullopt, then MouseDragEnd. Jobs and timers
// wait meanwhile; DrawViews may be called between the steps.
class EditorWindow {
 public:
  // The movement of the first step is measured from (x, y).
  void MouseDragStart(double x, double y);
  // The pointer's movement since the last step, which may be none.
  std::optional<PointerMovement> MouseDrag();
  // Returns false if the user cancelled the drag with Escape.
  [[nodiscard]] bool MouseDragEnd();

 private:
  enum class State { kIdle, kDragging, kReleased, kCancelled };

  State state_ = State::kIdle;
  double x_ = 0;
  double y_ = 0;
};

}  // namespace host
