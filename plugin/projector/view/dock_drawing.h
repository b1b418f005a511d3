// Draws a projector's panel of the dock, and leaves the view in screen space. Main thread.
#pragma once

#include <optional>

#include "host/viewport/view.h"
#include "plugin/projector/view/view_state.h"

namespace kavel {

// The object pass: the backdrop, the lens shift, the name and the dock's grip.
void DrawDockPanel(host::BaseDraw& view, const ViewedProjector& projector);
// The handle pass: the lens shift once more, over whatever was drawn since, and the toolbar.
void DrawDockHandles(host::BaseDraw& view, const ViewedProjector& projector,
                     std::optional<Handle> held);

}  // namespace kavel
