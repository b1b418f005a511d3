// What a user does with the pointer in a view of an open document. Places are view pixels.
// Main thread.
#pragma once

#include <vector>

#include "host/system/pointer.h"
#include "host/viewport/editor_window.h"
#include "host/viewport/view.h"

namespace host {

// Moves the pointer over the view. Asks the scene hooks and the active tool for a cursor, which it
// returns, and highlights the selected object whose handle is touched.
std::int32_t HoverInView(BaseDraw& view, double x, double y, std::int32_t qualifier = 0);
void LeaveView(BaseDraw& view);

// A press and what follows until the button is up again. Without steps it is a click.
struct ViewPress {
  double x = 0;
  double y = 0;
  std::int32_t qualifier = 0;
  std::vector<PointerStep> steps = {};
  DragEnd end = DragEnd::kRelease;
  std::int32_t button = BFM_INPUT_MOUSELEFT;
  bool double_click = false;  // this is the second press of one
};

// Offers the press to the scene hooks, the active tool, the handles of the selected objects and
// the host's own selecting and moving, until one uses it. The last two take the left button only.
void PressInView(BaseDraw& view, const ViewPress& press);

}  // namespace host
