// Draws a projector into a view: its beam and overlays in the object pass, its handles in the
// other. Leaves the view in world space. Main thread.
#pragma once

#include "host/viewport/view.h"
#include "plugin/projector/view/view_state.h"

namespace kavel {

// Skips a projector that is inactive, or neither selected nor set to be drawn anyway. The cache
// must be current.
host::DrawResult DrawProjector(const ViewedProjector& projector, host::DrawPass pass,
                               host::BaseDraw& view);

}  // namespace kavel
