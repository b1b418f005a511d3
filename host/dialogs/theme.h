// The colours and the font of the user interface. They may change while windows are open, so read
// them at every draw. Main thread.
#pragma once

#include <cstdint>
#include <map>
#include <optional>

#include "host/pictures/bitmap.h"

namespace host {

enum ThemeColour : std::int32_t {
  COLOR_BG = 1000,
  COLOR_BG_EDIT = 1001,
  COLOR_SELECTION = 1002,
  COLOR_TEXT = 1003,
  COLOR_TEXT_EDIT = 1004,
  COLOR_TEXT_SELECTED = 1157,
};

enum FontId : std::int32_t { FONT_STANDARD = 1, FONT_BOLD = 2 };

// Nullopt when the theme has no such colour.
std::optional<Rgb8> GetColorRGB(ThemeColour id);

struct Theme {
  static Theme Dark();  // the default
  static Theme Light();

  std::map<ThemeColour, Rgb8> colours;
  int digit_width = 7;  // of "0" in the standard font; decides the font's size
  int font_height = 16;
};

const Theme& GetTheme();
// The user's choice: every open window is laid out and drawn again.
void SetTheme(Theme theme);

class Font;
Font& GetInterfaceFont(FontId id);
// Distance from the top of a line of text to its baseline.
int InterfaceBaseline();

}  // namespace host
