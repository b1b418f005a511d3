// The scene itself in the picture of a view. Main thread.
#pragma once

#include "host/viewport/view.h"
#include "host/viewport/view_canvas.h"

namespace host {

// Shades as a render does, with two differences: shaders show through their view images, and a
// soft light from the camera keeps the shapes outside the beams readable.
void PaintScene(BaseDraw& view, ViewCanvas& canvas);

}  // namespace host
