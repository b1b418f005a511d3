/*
 * Paints the title on the left and the rest from the right edge inwards: check mark, switch text,
 * divider, count. The left end of the switch text, returned by UserAreaDrawTextRight, places what
 * comes after it, so the drawing order matters. SetCount supplies the numbers and redraws only
 * when they differ.
 */
#include "plugin/manager/header_area.h"

#include <string>
#include <utility>

#include "plugin/interface/area_shapes.h"
#include "plugin/manager/actions.h"

namespace kavel {

void ManagerHeaderArea::SetCount(const LitCount& count) {
  if (std::exchange(count_, count) != count) Redraw();
}

void ManagerHeaderArea::Draw() {
  const Palette& colours = Colours();
  const DigitUnit unit(*this);
  const int width = GetWidth();
  const int height = GetHeight();
  DrawVerticalGradient(*this, {0, 0, width, height - 1}, Mix(colours.background, colours.ink, 0.09),
                       colours.panel);
  FillRect(*this, {0, height - 1, width, 1}, kNavyLine);

  DrawSetFont(host::FONT_BOLD);
  UserAreaDrawText(*this, {unit(10), CentredTextY(*this, 0, height)}, "Projector Manager",
                   {colours.ink});

  DrawSetFont(host::FONT_STANDARD);
  // Asked again after the change of font, since the position depends on the height of the text.
  const int y = CentredTextY(*this, 0, height);
  const int right = width - unit(10);
  const int mark = unit(11);
  DrawCheckMark(*this, {right - mark / 2, height / 2}, mark,
                count_.NoneLit() ? kBestGreen : colours.text_faint);
  const int left =
      UserAreaDrawTextRight(*this, {right - mark - unit(5), y}, "CUT ALL", {colours.text_dim});
  // The six units of margin on the left are added to the width too, so the area still ends at
  // `right`.
  AddHit({left - unit(6), 0, right - left + unit(6), height}, kCutAll);

  FillRect(*this, {left - unit(8), unit(5), 1, height - unit(11)}, colours.rule);
  const std::string lit =
      std::to_string(count_.live) + " / " + std::to_string(count_.total) + " ON";
  UserAreaDrawTextRight(*this, {left - unit(16), y}, lit, {colours.text_dim});
}

}  // namespace kavel
