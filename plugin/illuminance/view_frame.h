// A view's frame as the screen layouts take it. Main thread.
#pragma once

#include <optional>

#include "engine/luma/screen_layout.h"
#include "host/viewport/view.h"

namespace kavel {

// Nullopt while the view is not on screen.
inline std::optional<ScreenBox> ScreenBoxOf(const host::BaseDraw& view) {
  const std::optional<host::ViewFrame> frame = view.GetFrame();
  if (!frame) return std::nullopt;
  return ScreenBox{static_cast<double>(frame->left), static_cast<double>(frame->top),
                   static_cast<double>(frame->right), static_cast<double>(frame->bottom)};
}

}  // namespace kavel
