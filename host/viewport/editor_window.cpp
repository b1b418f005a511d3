/*
 * Tracks a modal drag as a small state machine: each step asks AdvancePointer, any result but a
 * movement ends the drag, and only Escape marks it as cancelled.
 */
#include "host/viewport/editor_window.h"

#include <utility>

#include "host/system/pointer.h"

namespace host {

void EditorWindow::MouseDragStart(double x, double y) {
  state_ = State::kDragging;
  x_ = x;
  y_ = y;
  CapturePointer();
}

std::optional<PointerMovement> EditorWindow::MouseDrag() {
  if (state_ != State::kDragging) return std::nullopt;
  const PointerProgress progress = AdvancePointer();
  if (progress != PointerProgress::kMoved) {
    state_ = progress == PointerProgress::kEscaped ? State::kCancelled : State::kReleased;
    return std::nullopt;
  }
  const PointerState& pointer = GetPointer();
  // The exchange stores the new position as the start of the next step: 10 to 13 gives 3.
  return PointerMovement{pointer.x - std::exchange(x_, pointer.x),
                         pointer.y - std::exchange(y_, pointer.y)};
}

bool EditorWindow::MouseDragEnd() {
  return std::exchange(state_, State::kIdle) != State::kCancelled;
}

}  // namespace host
