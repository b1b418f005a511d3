/*
 * Supplies the frame of every draw and the text helpers for derived areas. DrawMsg renews the
 * palette before it fills the background and calls Draw, so a change of theme shows at the next
 * draw.
 */
#include "plugin/configuration/painted_area.h"

#include "plugin/interface/area_shapes.h"
#include "plugin/interface/area_text.h"

namespace kavel {

void PaintedArea::DrawMsg() {
  palette_ = MakeGadgetPalette();
  DrawSetFont(host::FONT_STANDARD);
  FillRect(*this, Bounds(), palette_.background);
  Draw();
}

int PaintedArea::DrawLabel(const host::Rect& box, std::string_view text, const TextStyle& style) {
  // The font is selected first, because the shortening and the width are measured with it.
  // Alignment then uses the width of the shortened text.
  DrawSetFont(style.font);
  const std::string fitted = FitTextOrNothing(*this, text, box.width);
  const int width = UserAreaTextWidth(*this, fitted);
  int x = box.x;
  if (style.align == Align::kCentre) x += (box.width - width) / 2;
  if (style.align == Align::kRight) x += box.width - width;
  UserAreaDrawText(*this, {x, CentredTextY(*this, box.y, box.height)}, fitted, {style.colour, {}});
  return width;
}

void PaintedArea::DrawSheetValue(const host::Rect& box, std::string_view value) {
  if (value.empty()) {
    DrawSetFont(host::FONT_STANDARD);
    UserAreaDrawText(*this, {box.x, box.y}, "N.C", {palette_.text_faint, {}});
  } else {
    DrawLabel(box, value, {palette_.text_strong, host::FONT_BOLD});
  }
}

}  // namespace kavel
