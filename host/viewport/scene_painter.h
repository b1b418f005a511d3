// The scene itself in the picture of a view. Main thread.
#pragma once

#include "host/scene/document.h"
#include "host/viewport/view_canvas.h"

namespace host {

// Polygons in their colours and bitmaps, lit from the camera and a little from above, and smooth
// where the object has a Phong tag.
void PaintScene(const BaseDocument& document, ViewCanvas& canvas);

}  // namespace host
