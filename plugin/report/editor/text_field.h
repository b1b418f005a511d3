// Draws a text of the report as a field that is edited in place. Main thread.
#pragma once

#include "plugin/report/editor/paint.h"

namespace kavel {

// The field's type decides its style and whether it has one line, which scrolls sideways, or grows
// with its text. Returns the height.
double DrawEditorTextField(EditorPaint& paint, const EditorFieldRef& field, Point2 at,
                           double width);

}  // namespace kavel
