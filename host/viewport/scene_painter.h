// Paints the scene's geometry into a view's image. Main thread.
#pragma once

#include "host/scene/document.h"
#include "host/viewport/view_canvas.h"

namespace host {

// Paints the polygons with their colours and textures, lit from slightly above the camera, and
// smooth-shaded where the object has a Phong tag.
void PaintScene(const BaseDocument& document, ViewCanvas& canvas);

}  // namespace host
