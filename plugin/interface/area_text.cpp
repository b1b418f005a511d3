/*
 * Gives callers widths, positions and shortened strings in the area's current font. The drawing
 * functions return where the text ends or starts, so that pieces can be placed next to each other.
 * DigitUnit differs in measuring the standard font, and puts the current one back afterwards.
 */
#include "plugin/interface/area_text.h"

#include <algorithm>

namespace kavel {

DigitUnit::DigitUnit(host::GeUserArea& area) {
  const host::FontId font = area.DrawGetFont();
  area.DrawSetFont(host::FONT_STANDARD);
  // At least 1, so that scaled lengths do not all collapse to 0.
  digit_ = std::max(1, area.DrawGetTextWidth("0"));
  area.DrawSetFont(font);
}

// Rounds to the nearest pixel: with a digit 9 wide, 10 becomes (90 + 3) / 7 = 13.
int ScaledLength(host::GeUserArea& area, int length) {
  return DigitUnit(area)(length);
}

int UserAreaTextWidth(const host::GeUserArea& area, std::string_view text) {
  return area.DrawGetTextWidth(text);
}

TextMeasure MeasureIn(const host::GeUserArea& area) {
  return [&area](std::string_view text) { return UserAreaTextWidth(area, text); };
}

int CentredTextY(const host::GeUserArea& area, int top, int height) {
  // A strip of 20 and a font height of 13 give an offset of 3.
  return top + (height - area.DrawGetFontHeight()) / 2;
}

int UserAreaDrawText(host::GeUserArea& area, host::PixelPoint top_left, std::string_view text,
                     const TextColours& colours) {
  area.DrawSetTextCol(colours.text, colours.background);
  return top_left.x + area.DrawText(text, top_left);
}

int UserAreaDrawTextRight(host::GeUserArea& area, host::PixelPoint top_right, std::string_view text,
                          const TextColours& colours) {
  const int left = top_right.x - UserAreaTextWidth(area, text);
  UserAreaDrawText(area, {left, top_right.y}, text, colours);
  return left;
}

std::string FitTextToWidth(const host::GeUserArea& area, std::string_view text, int max_width) {
  return ShortenText(text, max_width, MeasureIn(area));
}

std::string FitTextOrNothing(const host::GeUserArea& area, std::string_view text, int max_width) {
  return max_width <= 0 ? std::string() : FitTextToWidth(area, text, max_width);
}

}  // namespace kavel
