// Redraws of views. Main thread, not while the document is evaluated.
#pragma once

#include "host/viewport/view.h"

namespace host {

inline constexpr std::int32_t kDrawAllViews = 0;
// The calling thread evaluates the active document and redraws its active view.
inline constexpr std::int32_t kDrawActiveView = 0x402;
inline constexpr std::int32_t kDrawActiveViewStill = 0x502;  // without animation

// Returns once drawing is done. Any other flags redraw every view. Returns false if there is no
// active document.
bool DrawViews(std::int32_t flags);

// Lets the scene hooks draw, then the objects in document order, then their handles, then the
// active tool. The view's calls hold the result.
void RedrawView(BaseDraw& view);
void RedrawAllViews(BaseDocument& document);

// Redraws the view and returns its image: the scene and everything drawn over it. Returns null if
// the view has no frame or the bitmap cannot be allocated.
//
// A `render` of the view's size takes the place of the scene. It hides whatever is drawn with the
// depth test, so that only overlays remain.
std::unique_ptr<BaseBitmap> PaintView(BaseDraw& view, const BaseBitmap* render = nullptr);

}  // namespace host
