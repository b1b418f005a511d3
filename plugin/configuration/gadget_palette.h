// The colours of the gadgets and of the configuration panel. Build the palette at every draw, since
// the theme may change. Main thread.
#pragma once

#include "plugin/interface/palette.h"

namespace kavel {

inline constexpr Colour kGadgetAccent = {0.498, 0.525, 0.784};
inline constexpr Colour kGadgetAccentDark = {0.329, 0.353, 0.6};

struct GadgetPalette {
  // The background at 0, the text colour at 1.
  Colour Shade(double ink) const { return Mix(background, text, ink); }
  // The line below a header.
  Colour HeaderRule() const { return Mix(background, kGadgetAccent, 0.55); }

  Colour background;
  Colour text;
  Colour band = Shade(0.05);
  Colour header = Shade(0.09);
  Colour rule = Shade(0.15);
  Colour text_faint = Shade(0.38);
  Colour text_dim = Shade(0.6);
  Colour text_strong = Shade(0.95);
  Colour field = ThemeColourOr(host::COLOR_BG_EDIT, {0.03, 0.03, 0.04});
  Colour field_text = ThemeColourOr(host::COLOR_TEXT_EDIT, text_strong);
};

inline GadgetPalette MakeGadgetPalette() {
  return {.background = ThemeColourOr(host::COLOR_BG, {0.086, 0.094, 0.149}),
          .text = ThemeColourOr(host::COLOR_TEXT, {0.914, 0.914, 0.929})};
}

}  // namespace kavel
