/*
 * Provides the text, rule, strip and symbol drawing that the search window's areas share, and the
 * way they report actions. The text helpers that take a font select it, do their work and put the
 * standard font back, so TextRight, which selects none, can rely on it. Rules, strips and arrows
 * are all filled rectangles. AddAction ties an action to a rectangle, while Send reports one at
 * once with two values; both pass the action on as a plain integer.
 */
#include "plugin/search/search_area.h"

namespace kavel {

using host::FontId;
using host::PixelPoint;
using host::Rect;

SearchAccents SearchArea::Accents() const {
  const Colour& background = Colours().background;
  if (IsDark(background)) {
    return {Colours().rule, kPaleBlue,           kBestGreen,
            kAlertRed,      {.span = kSoftBlue}, {.span = kPaleBlue}};
  }
  // On a light background the bright accents would be hard to see, so the green and the red are
  // darkened and the tracks are mixed from the background itself.
  const Colour track = Mix(background, kSlateBlue, 0.25);
  return {Mix(background, Colours().ink, 0.22),
          kNavyLine,
          kBestGreen * 0.58,
          kAlertRed * 0.75,
          {track, track, kFrameBlue},
          {track, track, kNavyLine}};
}

int SearchArea::TextWidth(std::string_view text, FontId font) {
  DrawSetFont(font);
  const int width = UserAreaTextWidth(*this, text);
  DrawSetFont(host::FONT_STANDARD);
  return width;
}

int SearchArea::Text(PixelPoint top_left, std::string_view text, const Colour& colour,
                     FontId font) {
  DrawSetFont(font);
  const int end = UserAreaDrawText(*this, top_left, text, {colour});
  DrawSetFont(host::FONT_STANDARD);
  return end;
}

int SearchArea::TextRight(PixelPoint top_right, std::string_view text, const Colour& colour) {
  return UserAreaDrawTextRight(*this, top_right, text, {colour});
}

int SearchArea::TextInBox(const Rect& box, std::string_view text, const Colour& colour,
                          FontId font) {
  // The font has to be selected before the text is fitted, or bold text would be measured with the
  // standard font and could overrun the box.
  DrawSetFont(font);
  return Text({box.x, TextY(box)}, FitTextOrNothing(*this, text, box.width), colour, font);
}

void SearchArea::TextCentred(const Rect& box, std::string_view text, const Colour& colour) {
  Text({box.x + (box.width - TextWidth(text)) / 2, TextY(box)}, text, colour);
}

void SearchArea::DrawFigure(const Rect& box, std::string_view value, std::string_view unit) {
  constexpr int kUnitGap = 4;
  if (value.empty()) {
    TextInBox(box, kNotKnownText, Colours().text_faint);
    return;
  }
  Rect room = box;
  // Sets the unit's place aside first, so a long value is shortened instead of pushing the unit
  // out. In a box of 100, a unit of 20 leaves 76 for the value. The unit then follows the value's
  // real end.
  if (!unit.empty()) room.width -= kUnitGap + TextWidth(unit);
  const int end = TextInBox(room, value, Colours().text_strong, host::FONT_BOLD);
  if (!unit.empty()) Text({end + kUnitGap, TextY(box)}, unit, Colours().text_dim);
}

void SearchArea::RuleBelow(const Rect& rect) {
  Fill({rect.x, rect.Bottom() - 1, rect.width, 1}, Accents().rule);
}

void SearchArea::RuleAt(int x, const Rect& rect) {
  Fill({x, rect.y, 1, rect.height}, Accents().rule);
}

void SearchArea::DrawStrip(const Rect& strip, const Colour& colour) {
  Fill(strip, colour);
  RuleBelow(strip);
}

void SearchArea::DrawScrollBars(const ScrollLayout& layout) {
  constexpr int kTrackHeight = 12;
  // Moving the bounds past the usable width leaves only the vertical bar's track inside the area,
  // and moving them down spares the header. The thumbs come last, or these fills would cover them.
  Fill(Bounds().Moved(UsableWidth(), layout.header_height), Colours().background);
  if (layout.content.width > GetWidth()) {
    Fill(Bounds().Moved(0, GetHeight() - kTrackHeight), Colours().background);
  }
  DrawScrollThumbs();
}

void SearchArea::DrawPageFrame(unsigned parts) {
  DrawPanelFrame(*this, parts, 6, kFrameBlue);
}

void SearchArea::DrawCross(PixelPoint centre, int radius, const Colour& colour) {
  for (const int dy : {-radius, radius}) {
    kavel::DrawLine(*this, {centre.x - radius, centre.y + dy}, {centre.x + radius, centre.y - dy},
                    colour);
  }
}

void SearchArea::DrawArrowRight(PixelPoint left, const Colour& colour) {
  // Draws four columns from left to right, 8, 6, 4 and 2 pixels high.
  for (int half = 4; half > 0; --half) {
    Fill({left.x + 4 - half, left.y - half, 1, 2 * half}, colour);
  }
}

void SearchArea::DrawArrowDown(PixelPoint left, int rows, const Colour& colour) {
  // Each row starts one pixel further right and is two pixels shorter. Five rows are 9, 7, 5, 3
  // and 1 wide.
  for (int i = 0; i < rows; ++i) Fill({left.x + i, left.y - 2 + i, 2 * (rows - i) - 1, 1}, colour);
}

void SearchArea::AddAction(const Rect& rect, SearchAction action, std::int32_t value) {
  AddHit(rect, static_cast<std::int32_t>(action), value);
}

void SearchArea::Send(SearchAction action, std::int32_t value, std::int32_t value2) {
  SendAction({.action = static_cast<std::int32_t>(action), .value = value, .value2 = value2});
}

}  // namespace kavel
