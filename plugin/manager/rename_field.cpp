/*
 * Draws the field and scrolls its text so that the caret stays visible. Each draw also stores the
 * box that Contains tests and updates the scroll offset before the text is placed, so both are as
 * old as the last draw.
 */
#include "plugin/manager/rename_field.h"

#include <algorithm>
#include <string_view>

#include "plugin/interface/area_shapes.h"

namespace kavel {
namespace {

constexpr int kBlinkMilliseconds = 500;

}  // namespace

RenameField::RenameField(host::GeUserArea& area, const ManagerRow& row)
    : area_(area), row_(row), text_(area, kBlinkMilliseconds) {
  text_.Open(row.name);
}

void RenameField::DrawEditField(const host::Rect& box, const Palette& colours) {
  box_ = box;
  area_.DrawSetFont(host::FONT_STANDARD);
  const DigitUnit unit(area_);
  FillRect(area_, box, colours.panel);
  UserAreaDrawRoundRectOutline(area_, box, kLightBlue);

  const int margin = unit(3);
  KeepCaretInView(std::max(1, box.width - 2 * margin));
  // Scrolled text begins left of the box, so it is cut inside the outline until the region is
  // cleared below.
  area_.SetClippingRegion(box.Inset(1, 1));
  text_.Draw({box.x + margin - scroll_, CentredTextY(area_, box.y, box.height)},
             {colours.text_strong}, {Colour(1), kAccentBlue});
  if (const std::optional<int> caret = text_.CaretX()) {
    FillRect(area_, {*caret, box.y + 2, std::max(1, unit(1)), box.height - 4}, colours.text_strong);
  }
  area_.ClearClippingRegion();
}

void RenameField::KeepCaretInView(int room) {
  const InlineTextEdit& edit = text_.Edit();
  const int caret = UserAreaTextWidth(area_, std::string_view(edit.text).substr(0, edit.caret));
  const int overhang = std::max(0, UserAreaTextWidth(area_, edit.text) - room);
  // The inner clamp brings the caret into view, the outer one leaves no gap behind a shortened
  // text. With room 100, text 250 and the caret at 180, a scroll of 0 becomes 80.
  scroll_ = std::clamp(std::clamp(scroll_, caret - room, caret), 0, overhang);
}

}  // namespace kavel
