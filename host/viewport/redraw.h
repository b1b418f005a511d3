// Redraws of views. Main thread, not while the document is evaluated.
#pragma once

#include "host/viewport/view.h"

namespace host {

// The calling thread evaluates the active document and redraws its active view.
inline constexpr std::int32_t kDrawActiveView = 0x402;
inline constexpr std::int32_t kDrawActiveViewStill = 0x502;  // without animation

// Returns when all is drawn; other flags redraw every view. False without an active document.
bool DrawViews(std::int32_t flags);

// Lets everything draw that shows in the view: objects in their order, first themselves and then
// their handles. What they drew stands in the view's calls afterwards.
void RedrawView(BaseDraw& view);
void RedrawAllViews(BaseDocument& document);

// Redraws the view and answers what is to be seen, the scene and all that was drawn over it. Null
// while the view has no frame, or when the picture cannot be made.
std::unique_ptr<BaseBitmap> PaintView(BaseDraw& view);

}  // namespace host
