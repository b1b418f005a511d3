/*
 * Draws a row of buttons and a notice, and finds the hovered button by polling the pointer on a
 * timer. Draw records a region for each enabled button it shows, with the button's index as the
 * value; Timer reads that index back through RegionAt. The setters and Timer redraw only when
 * something differs from what is stored.
 */
#include "plugin/manager/button_bar.h"

#include <algorithm>
#include <utility>

#include "plugin/interface/area_shapes.h"

namespace kavel {
namespace {

constexpr int kHoverMilliseconds = 70;

}  // namespace

bool ManagerButtonBar::Init() {
  SetTimer(kHoverMilliseconds);
  return ListUserArea::Init();
}

void ManagerButtonBar::Timer() {
  const std::optional<host::AreaPointer> pointer = ReadPointer();
  const std::optional<HitRegion> region = pointer ? RegionAt(pointer->at) : std::nullopt;
  const std::optional<int> hovered = region ? std::optional(region->value) : std::nullopt;
  // Stores the new state and compares the old one with it, so resting on one button causes no
  // redraws.
  if (std::exchange(hovered_, hovered) != hovered) Redraw();
}

void ManagerButtonBar::SetButtons(const std::vector<ManagerButton>& buttons) {
  if (std::exchange(buttons_, buttons) != buttons) Redraw();
}

void ManagerButtonBar::SetStatus(const std::string& text) {
  if (std::exchange(status_, text) != text) Redraw();
}

void ManagerButtonBar::Draw() {
  const DigitUnit unit(*this);
  FillRect(*this, {0, 0, GetWidth(), 1}, Colours().rule);

  const int height = std::min(DrawGetFontHeight() + unit(6), GetHeight() - unit(4));
  int x = unit(6);
  for (int index = 0; index < std::ssize(buttons_); ++index) {
    const int width = UserAreaTextWidth(*this, buttons_[index].label) + 2 * unit.Digit();
    // The first button that does not fit ends the row. It and those after it get no region, so
    // they cannot be pressed.
    if (x + width > GetWidth() - unit(6)) break;
    DrawButton(index, {x, (GetHeight() - height) / 2, width, height}, unit.Digit());
    x += width + unit(5);
  }

  // With a width of 400, x at 200 and a unit of one pixel, 188 pixels remain. At 60 units or less
  // the notice is left out; otherwise it is shortened to fit.
  const int room = GetWidth() - x - unit(12);
  if (status_.empty() || room <= unit(60)) return;
  UserAreaDrawTextRight(*this, {GetWidth() - unit(10), CentredTextY(*this, 0, GetHeight())},
                        FitTextToWidth(*this, status_, room), {Colours().text_dim});
}

void ManagerButtonBar::DrawButton(int index, const host::Rect& rect, int margin) {
  const ManagerButton& button = buttons_[index];
  const Palette& colours = Colours();
  // `hovered_` changes only with the timer and may still name a button that has just been
  // disabled.
  const bool hovered = button.enabled && hovered_ == index;
  const int radius = std::min(4, rect.height / 3);
  FillRoundRect(*this, rect, radius, hovered ? colours.raised : colours.background);
  OutlineRoundRect(*this, rect, radius, hovered ? colours.text_dim : colours.rule);
  const Colour& text = hovered          ? colours.text_strong
                       : button.enabled ? colours.text_normal
                                        : colours.text_faint;
  UserAreaDrawText(*this, {rect.x + margin, CentredTextY(*this, rect.y, rect.height)}, button.label,
                   {text});
  // Without a region, a press on a disabled button ends in the empty OnClick and sends nothing.
  if (button.enabled) AddHit(rect, button.action, index);
}

}  // namespace kavel
