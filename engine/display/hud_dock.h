// The dock in which a view shows one panel for each projector: a grid of at most three rows that
// grows away from the nearest corner. Pixels, with y growing downwards. Pure functions;
// thread-safe.
#pragma once

#include <cstdint>

#include "engine/display/screen_box.h"

namespace kavel {

struct HudDockStyle {
  Point2 position = {0, 1};  // as fractions of the range that the dock can take
  double scale = 1;
  double text_size = 22;
};

struct HudDock {
  ScreenBox anchor_range;
  // The box of a first panel at full size, with its label: its top left corner and its size.
  Point2 anchor;
  double base_width = 0;
  double base_height = 0;
  bool right = false;  // of the view's centre, so that it grows to the left
  bool bottom = true;
  std::int32_t count = 1;
  std::int32_t columns = 1;
  double size = 76;  // of a picture in a panel
  double cell_width = 0;
  double cell_height = 0;
  double half = 0;  // half a panel's side
  double label_height = 0;
};

// Panels shrink until they fit, down to a minimum size. A count below 1 is taken as 1.
HudDock HudDockLayout(const ScreenFrame& frame, std::int32_t count, const HudDockStyle& style);

struct HudPanel {
  Point2 centre;
  double size = 76;
  std::int32_t count = 1;  // of the dock
  std::int32_t index = 0;
};

HudPanel HudPanelPlacement(const HudDock& dock, std::int32_t index);

// Around all panels and the labels above them.
ScreenBox HudDockBounds(const HudDock& dock);

}  // namespace kavel
