// How the host's own gadgets look: colours derived from the theme, and the shapes that they share.
#pragma once

#include "host/dialogs/surface.h"
#include "host/dialogs/theme.h"

namespace host {

enum class Align { kLeft, kCentre, kRight };
enum class Direction { kUp, kDown, kRight };

// Between a gadget's edge and its text.
inline constexpr int kTextInset = 4;
inline constexpr int kScrollBarWidth = 12;

// Height of a one-line gadget.
int ControlHeight();
int LabelWidth(const String& text, FontId font = FONT_STANDARD);

struct Look {
  // A colour that the theme lacks is taken from the dark one.
  static Look Current();
  Look Disabled() const;

  Rgb8 background;
  Rgb8 title_bar;
  Rgb8 heading;  // behind a group's title
  Rgb8 rule;
  Rgb8 control;  // buttons and combo boxes
  Rgb8 edge;     // around controls and fields
  Rgb8 field;
  Rgb8 field_text;
  Rgb8 text;
  Rgb8 faint_text;
  Rgb8 accent;
  Rgb8 on_accent;
};

void PaintBox(Surface& surface, const Rect& box, Rgb8 fill, Rgb8 edge);
// Centred vertically in `box` and cut off at its sides.
void PaintLabel(Surface& surface, const String& text, const Rect& box, Rgb8 colour,
                Align align = Align::kLeft, FontId font = FONT_STANDARD);
// `reach` is half of its open side.
void PaintChevron(Surface& surface, PixelPoint centre, Direction direction, double reach,
                  Rgb8 colour);

}  // namespace host
