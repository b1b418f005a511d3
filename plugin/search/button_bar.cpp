/*
 * Draws a row of buttons packed against the right edge, each with a hit region that carries its
 * action. A timer reads the pointer, looks up the region under it and redraws when the hovered
 * action changes. The next draw picks each button's colours from that action and from the button's
 * enabled state.
 */
#include "plugin/search/button_bar.h"

#include <algorithm>

namespace kavel {
namespace {

constexpr int kHoverMilliseconds = 70;
constexpr int kButtonGap = 8;

}  // namespace

void ButtonBarArea::EnableButton(SearchAction action, bool enabled) {
  for (ButtonItem& button : buttons_) {
    if (button.action == action) button.enabled = enabled;
  }
}

bool ButtonBarArea::Init() {
  hovered_.reset();
  SetTimer(kHoverMilliseconds);
  return SearchArea::Init();
}

// At exactly this width Draw leaves `right` one gap from the left edge, so the status box is 0
// wide. An error text needs a wider area.
host::Size ButtonBarArea::GetMinSize() {
  int width = Scaled(kButtonGap);
  for (const ButtonItem& button : buttons_) width += ButtonWidth(button) + Scaled(kButtonGap);
  return {width, LineHeight() + Scaled(20)};
}

// If the pointer can't be read, the last hover stays as it is.
void ButtonBarArea::Timer() {
  const std::optional<host::AreaPointer> pointer = ReadPointer();
  if (!pointer) return;
  std::optional<SearchAction> hovered;
  if (const std::optional<HitRegion> region = RegionAt(pointer->at)) {
    hovered = SearchAction{region->action};
  }
  // The exchange stores the new action and yields the old one, so a resting pointer causes no
  // redraw every 70 ms.
  if (std::exchange(hovered_, hovered) != hovered) Redraw();
}

void ButtonBarArea::Draw() {
  const int height = LineHeight() + Scaled(12);
  int right = GetWidth();
  // Runs from the last item to the first, so the last one touches the right edge and the status
  // gets what remains.
  for (auto button = buttons_.rbegin(); button != buttons_.rend(); ++button) {
    const int width = ButtonWidth(*button);
    DrawButton({right - width, (GetHeight() - height) / 2, width, height}, *button);
    right -= width + Scaled(kButtonGap);
  }
  if (!status_.empty()) {
    TextInBox({0, 0, right - Scaled(kButtonGap), GetHeight()}, status_, Accents().alert);
  }
}

PillStyle ButtonBarArea::StyleOf(const ButtonItem& button) const {
  const Palette& colours = Colours();
  const bool hovered = hovered_ == button.action;
  // Tested first, so a button disabled under the pointer loses its hover colours at the next draw,
  // before the timer has run.
  if (!button.enabled) return {colours.background, Accents().rule, colours.text_faint};
  if (button.primary && hovered) {
    return {Mix(colours.background, kAccentBlue, 0.45), kLightBlue, Accents().text};
  }
  if (button.primary) return {colours.accent_wash, kAccentBlue, Accents().text};
  if (hovered) return {colours.raised, colours.text_dim, colours.text_strong};
  return {colours.background, Accents().rule, colours.text_normal};
}

void ButtonBarArea::DrawButton(const host::Rect& place, const ButtonItem& button) {
  const PillStyle style = StyleOf(button);
  const int radius = std::min(place.height / 3, 5);
  FillRoundRect(*this, place, radius, style.fill);
  OutlineRoundRect(*this, place, radius, style.border);
  TextCentred(place, button.label, style.text);
  // Without a region a disabled button takes no click and the timer can't find it as hovered.
  if (button.enabled) AddAction(place, button.action);
}

}  // namespace kavel
