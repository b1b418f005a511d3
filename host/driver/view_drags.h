// The host's own gestures in a view, which start at the current pointer (host/system/pointer.h).
// Each drag is one undo step, and Escape takes it back. Jobs and timers run between the steps.
// Main thread.
#pragma once

#include "host/viewport/view.h"

namespace host {

// The first selected object with a handle under the pointer, or null.
BaseObject* FindHandleOwner(BaseDraw& view);

// Clicks the object's handle and moves it with the pointer.
void DragHandle(BaseDraw& view, BaseObject& object);

// Selects the object under the pointer, or deselects all. With the Move tool, a drag then moves the
// selection parallel to the view.
void SelectAndMove(BaseDraw& view);

}  // namespace host
