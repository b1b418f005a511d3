/*
 * Derives the shades of the windows from the theme's background and text colours and one fixed
 * accent. FromTheme first settles whether the background is dark, then builds the ink, and mixes
 * most of the other shades from these.
 */
#include "plugin/interface/palette.h"

namespace kavel {

Colour ThemeColourOr(host::ThemeColour id, const Colour& fallback) {
  const std::optional<host::Rgb8> colour = host::GetColorRGB(id);
  // Dividing by 255.0 keeps fractions; a whole-number division would turn each channel below 255
  // into 0.
  return colour ? Colour(colour->r / 255.0, colour->g / 255.0, colour->b / 255.0) : fallback;
}

bool IsDark(const Colour& background) {
  return background.x + background.y + background.z < 1.5;
}

Palette Palette::FromTheme() {
  const Colour background = ThemeColourOr(host::COLOR_BG, Colour(0.145));
  const Colour text = ThemeColourOr(host::COLOR_TEXT, {0.894, 0.894, 0.902});
  const bool dark = IsDark(background);
  // Moves the text colour halfway to white on a dark background or to black on a light one: 0.894
  // becomes 0.947 when dark.
  const Colour ink = text * 0.5 + Colour(dark ? 0.5 : 0);
  return {.background = background,
          .ink = ink,
          .panel = background * (dark ? 0.8 : 0.91),
          .panel_deep = background * (dark ? 0.6 : 0.83),
          .stripe = Mix(background, ink, 0.05),
          .raised = Mix(background, ink, 0.11),
          .rule = Mix(background, ink, 0.13),
          .text_strong = Mix(background, ink, 0.96),
          .text_normal = Mix(background, ink, 0.88),
          .text_dim = Mix(background, ink, 0.75),
          .text_faint = Mix(background, ink, 0.42),
          .selection = Mix(background, kAccentBlue, 0.2),
          .accent_wash = Mix(background, kAccentBlue, 0.1)};
}

}  // namespace kavel
