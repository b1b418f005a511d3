// The geometry that a view shows of a projector, as JSON. Host axes, centimetres. Main thread.
#pragma once

#include "engine/base/json.h"
#include "plugin/projector/placement/placement.h"

namespace kavel {

// "draw_mat" is beam space in the world; all corners are in that space. Unlike the drawing, it
// ignores the display switches. `record` is the projector's catalogue record, or null.
Json DrawModelJson(const Placement& placement, const ProjectorSettings* record);

}  // namespace kavel
