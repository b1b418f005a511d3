// The shapes that the plug-in's user areas are drawn with. An empty rectangle draws nothing. Main
// thread.
#pragma once

#include <string_view>

#include "host/dialogs/user_area.h"
#include "plugin/interface/palette.h"

namespace kavel {

void FillRect(host::GeUserArea& area, const host::Rect& rect, const Colour& colour);
// One pixel wide, with both ends.
void DrawLine(host::GeUserArea& area, host::PixelPoint from, host::PixelPoint to,
              const Colour& colour);
// The rectangle's outermost pixels.
void DrawFrameRect(host::GeUserArea& area, const host::Rect& rect, const Colour& colour);
void DrawVerticalGradient(host::GeUserArea& area, const host::Rect& rect, const Colour& top,
                          const Colour& bottom);

// Without the four corner pixels, unless it is at most 2 pixels wide or high.
void UserAreaDrawRoundRect(host::GeUserArea& area, const host::Rect& rect, const Colour& colour);
// Its outline; nothing for so small a rectangle.
void UserAreaDrawRoundRectOutline(host::GeUserArea& area, const host::Rect& rect,
                                  const Colour& colour);

// The radius is limited to half of the shorter side.
void FillRoundRect(host::GeUserArea& area, const host::Rect& rect, int radius,
                   const Colour& colour);
// Nothing for a rectangle of at most 2 pixels in width or height.
void OutlineRoundRect(host::GeUserArea& area, const host::Rect& rect, int radius,
                      const Colour& colour);

enum FramePart : unsigned {
  kFrameLeft = 1,
  kFrameRight = 2,
  kFrameTop = 4,
  kFrameBottom = 8,
  kRoundTopLeft = 16,
  kRoundTopRight = 32,
  kRoundBottomLeft = 64,
  kRoundBottomRight = 128,
};
// Along the edge of the whole area. Neighbouring areas each draw their parts of one frame.
void DrawPanelFrame(host::GeUserArea& area, unsigned parts, int radius, const Colour& colour);

struct PillStyle {
  Colour fill;
  Colour border;
  Colour text;
  int margin = 0;       // on either side of the text
  int extra_width = 0;  // room for a mark after the text
};
// A rounded label that starts at `left_centre`. Returns its rectangle.
host::Rect DrawPill(host::GeUserArea& area, host::PixelPoint left_centre, std::string_view text,
                    const PillStyle& style);

struct ValueSpan {
  double minimum = 0;
  double maximum = 0;
};
struct ThrowBarColours {
  Colour track = kSlateBlue;
  Colour outline = kSlateBlue;
  Colour span = kSoftBlue;
};
// Marks a lens's throw ratios on a linear axis, at least two pixels wide.
void DrawThrowBar(host::GeUserArea& area, const host::Rect& rect, const ValueSpan& axis,
                  const ValueSpan& ratios, const ThrowBarColours& colours = {});

// Made of squares, `thickness` pixels wide, along the line.
void DrawStroke(host::GeUserArea& area, host::PixelPoint from, host::PixelPoint to, int thickness,
                const Colour& colour);
void DrawCheckMark(host::GeUserArea& area, host::PixelPoint centre, int size, const Colour& colour);

}  // namespace kavel
