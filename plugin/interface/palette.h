// The colours that the plug-in's windows draw with. Main thread.
#pragma once

#include "host/dialogs/theme.h"
#include "host/values/vector.h"

namespace kavel {

// RGB from 0 to 1.
using Colour = host::Vector;

// `from` at 0, `to` at 1.
inline Colour Mix(const Colour& from, const Colour& to, double t) {
  return from * (1 - t) + to * t;
}

// A colour of the host's theme, or `fallback` when the theme lacks it.
Colour ThemeColourOr(host::ThemeColour id, const Colour& fallback);
bool IsDark(const Colour& background);

// The same in every theme.
inline constexpr Colour kNavyLine = {0.11, 0.247, 0.42};
inline constexpr Colour kAccentBlue = {0.184, 0.498, 0.847};
inline constexpr Colour kFrameBlue = {0.149, 0.408, 0.69};
inline constexpr Colour kPaleBlue = {0.863, 0.918, 0.984};
inline constexpr Colour kLightBlue = {0.341, 0.647, 0.918};
inline constexpr Colour kSlateBlue = {0.216, 0.325, 0.435};
inline constexpr Colour kSoftBlue = {0.639, 0.788, 0.937};
inline constexpr Colour kBestGreen = {0.498, 0.749, 0.416};
inline constexpr Colour kAlertRed = {0.816, 0.353, 0.353};

// Shades between the theme's background and its text colour.
struct Palette {
  static Palette FromTheme();

  Colour background;
  Colour ink;         // the fullest contrast
  Colour panel;       // a little darker than the background
  Colour panel_deep;  // darker still: list headers
  Colour stripe;      // odd rows; 5 % ink
  Colour raised;      // 11 % ink
  Colour rule;        // 13 % ink
  Colour text_strong;
  Colour text_normal;
  Colour text_dim;    // titles
  Colour text_faint;  // values and scroll thumbs
  Colour selection;
  Colour accent_wash;
};

}  // namespace kavel
