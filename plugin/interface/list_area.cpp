/*
 * Keeps one scroll offset and one list of hit regions per area, and uses them for both drawing and
 * input. A draw renews the palette, empties the regions and, through SetScrollLayout, limits the
 * offset to the new content. Presses and wheel turns are then judged by what that draw left
 * behind: a press is tried on the scroll bars, then on the regions, and last goes to OnClick.
 * DrawRows must set the layout before it looks for a pending row or the visible rows, because both
 * are worked out from it.
 */
#include "plugin/interface/list_area.h"

#include <algorithm>
#include <utility>

#include "plugin/interface/area_shapes.h"

namespace kavel {
namespace {

using host::PixelPoint;
using host::Rect;

// Pixels that do not follow the font.
constexpr int kBarWidth = 12;
constexpr int kThumbWidth = 6;
// The thumb covers the pixels from 9 to 3 before the edge, which leaves 3 free on either side
// within the 12-pixel strip.
constexpr int kThumbFromEdge = 9;
constexpr int kThumbGap = 2;  // at either end

constexpr int kRowsOfUnknownSize = 16;

// In digit units.
constexpr int kRestOfWindowHeight = 400;
constexpr int kTextMargin = 10;
constexpr int kRowIndent = 12;

}  // namespace

void ListUserArea::DrawMsg() {
  UpdatePalette();
  // AddHit only appends, so without this the regions of the previous draw would still answer
  // presses where their rows no longer are.
  hits_.Clear();
  DrawSetFont(host::FONT_STANDARD);
  FillRect(*this, Bounds(), palette_.background);
  Draw();
}

bool ListUserArea::InputEvent(const host::BaseContainer& message) {
  const auto input = host::InputMessage::From(message);
  if (input.IsMouse(host::BFM_INPUT_MOUSEWHEEL)) return Wheel(input);
  if (!input.IsMouse(host::BFM_INPUT_MOUSELEFT) && !input.IsMouse(host::BFM_INPUT_MOUSERIGHT)) {
    return false;
  }
  Press(input);
  // The action that Press sends may have destroyed the area, so no member may be used from here
  // on.
  return true;
}

bool ListUserArea::Wheel(const host::InputMessage& input) {
  const bool vertical = Along(Axis::kVertical).Scrolls();
  // Returning false leaves the wheel to the host when there is nothing to scroll. The wheel moves
  // sideways only if the content fits vertically.
  if (!vertical && !ScrollsSideways()) return false;
  const int travel = WheelTravel(input.fine_wheel, input.wheel, DrawGetFontHeight());
  ScrollTo(vertical ? PixelPoint{scroll_.x, scroll_.y - travel}
                    : PixelPoint{scroll_.x - travel, scroll_.y});
  Redraw();
  return true;
}

void ListUserArea::Press(const host::InputMessage& input) {
  const PixelPoint at = Global2Local(input.screen);
  const bool right_button = input.IsMouse(host::BFM_INPUT_MOUSERIGHT);
  // The bars come before the regions because the sideways bar lies over the lower edge of the
  // content, where a region may lie beneath it.
  if (const std::optional<Axis> axis = ScrollbarAt(at)) {
    ScrollbarDrag(*axis, at);
  } else if (const std::optional<HitRegion> region = RegionAt(at)) {
    SendAction({.action = region->action,
                .value = region->value,
                .value2 = region->value2,
                .double_click = input.double_click,
                .right_button = right_button});
  } else {
    OnClick(at, right_button);
  }
}

// A row cut off at the lower edge may have recorded a region that reaches beyond the area, so
// points outside the bounds are refused first.
std::optional<HitRegion> ListUserArea::RegionAt(PixelPoint at) const {
  return Bounds().Contains(at) ? hits_.Find(at.x, at.y) : std::nullopt;
}

void ListUserArea::AddHit(const Rect& rect, std::int32_t action, std::int32_t value,
                          std::int32_t value2) {
  hits_.Add({rect.x, rect.y, rect.Right(), rect.Bottom(), action, value, value2});
}

// Built anew from the current size, layout and offset at each call, so a resized area counts at
// once. Only the vertical axis gets the header height, since the header takes no room from the
// width.
ScrollAxis ListUserArea::Along(Axis axis) const {
  if (axis == Axis::kHorizontal) return {GetWidth(), layout_.content.width, 0, scroll_.x};
  return {GetHeight(), layout_.content.height, layout_.header_height, scroll_.y};
}

bool ListUserArea::ScrollsSideways() const {
  return options_.scrolls_sideways && Along(Axis::kHorizontal).Scrolls();
}

void ListUserArea::SetScrollLayout(const ScrollLayout& layout) {
  layout_ = layout;
  // Limits the old offset to the new content, for instance after rows were removed and it lies
  // past the end.
  ScrollTo(scroll_);
}

void ListUserArea::ScrollTo(PixelPoint offset) {
  scroll_ = {Along(Axis::kHorizontal).Clamped(offset.x), Along(Axis::kVertical).Clamped(offset.y)};
}

void ListUserArea::ScrollPendingRowIntoView(int row_height) {
  // The exchange clears the request, so it works once; otherwise each later draw would pull the
  // list back to this row. Positions count from below the header: row 3 at 26 pixels starts at 78.
  // A negative row is ignored.
  const int row = std::exchange(pending_row_, {}).value_or(-1);
  if (row >= 0) scroll_.y = Along(Axis::kVertical).OffsetShowing(row * row_height, row_height);
}

int ListUserArea::UsableWidth() const {
  return GetWidth() - (Along(Axis::kVertical).Scrolls() ? layout_.bar_inset + kBarWidth : 0);
}

std::optional<ListUserArea::Axis> ListUserArea::ScrollbarAt(PixelPoint at) const {
  // Tested first and without looking at x, so the corner where both strips meet belongs to the
  // sideways bar.
  if (ScrollsSideways() && at.y >= GetHeight() - kBarWidth) return Axis::kHorizontal;
  // With a width of 300 and an inset of 5, the usable width is 283 and the strip runs from 283 to
  // 294.
  const bool in_strip = at.x >= UsableWidth() && at.x < UsableWidth() + kBarWidth;
  if (Along(Axis::kVertical).Scrolls() && in_strip && at.y >= layout_.header_height) {
    return Axis::kVertical;
  }
  return {};
}

void ListUserArea::ScrollbarDrag(Axis axis, PixelPoint press) {
  const bool vertical = axis == Axis::kVertical;
  const std::optional<ThumbDrag> drag = ThumbDrag::Begin(Along(axis), vertical ? press.y : press.x);
  if (!drag) return;
  const auto follow = [&](double moved) {
    (vertical ? scroll_.y : scroll_.x) = drag->OffsetAfter(moved);
    Redraw();
  };
  double moved = 0;
  follow(moved);
  while (const std::optional<host::MouseDragStep> step = MouseDrag()) {
    // Sums the whole way since the press. The offset is computed from that sum and not from the
    // previous offset, so rounding errors of single steps do not add up.
    moved -= vertical ? step->dy : step->dx;
    follow(moved);
  }
  MouseDragEnd();
}

void ListUserArea::DrawScrollThumbs() {
  if (const std::optional<Thumb> thumb = Along(Axis::kVertical).GetThumb()) {
    const Rect bar = {GetWidth() - layout_.bar_inset - kThumbFromEdge,
                      layout_.header_height + thumb->position, kThumbWidth, thumb->length};
    UserAreaDrawRoundRect(*this, bar.Inset(0, kThumbGap), palette_.text_faint);
  }
  // Content may be wider than an area whose options rule out sideways scrolling; such an area gets
  // no thumb.
  if (const std::optional<Thumb> thumb = Along(Axis::kHorizontal).GetThumb();
      thumb && ScrollsSideways()) {
    const Rect bar = {thumb->position, GetHeight() - kThumbFromEdge, thumb->length, kThumbWidth};
    UserAreaDrawRoundRect(*this, bar.Inset(kThumbGap, 0), palette_.text_faint);
  }
  if (guide_x_) FillRect(*this, {*guide_x_, 0, 1, GetHeight()}, kAccentBlue);
}

int ListUserArea::HeaderHeight() {
  // The font must be chosen before measuring, because DrawGetFontHeight measures the current one.
  DrawSetFont(host::FONT_STANDARD);
  const DigitUnit unit(*this);
  return std::max(DrawGetFontHeight() + unit(6), unit(20));
}

int ListUserArea::RowHeight() {
  DrawSetFont(host::FONT_STANDARD);
  const DigitUnit unit(*this);
  // With a font 13 pixels high and a unit of one pixel, this is max(22, 26) = 26.
  return std::max(DrawGetFontHeight() + unit(9), unit(26));
}

RowFit ListUserArea::VisibleRowCount() {
  const Rect visible = GetVisibleRect();
  if (visible.IsEmpty()) return {kRowsOfUnknownSize, 0};
  const int available = visible.height - ScaledLength(*this, kRestOfWindowHeight);
  const int row_height = RowHeight();
  // If 600 pixels are available and a row takes 26, 23 rows fit and 2 pixels remain.
  return {available / row_height, available % row_height};
}

void ListUserArea::DrawRows(int count, const std::function<void(int, const Rect&)>& draw_row) {
  const int header = HeaderHeight();
  const int height = RowHeight();
  SetScrollLayout({.content = {0, header + count * height}, .header_height = header});
  ScrollPendingRowIntoView(height);
  const RowRange visible = VisibleRows(Along(Axis::kVertical), height, count);
  for (int index = visible.first; index < visible.end; ++index) {
    // With a header of 20, rows of 26 and an offset of 30, row 1 starts at 20 + 26 - 30 = 16,
    // partly under the header. That is why the header has to be drawn after the rows.
    draw_row(index, {0, header + index * height - scroll_.y, UsableWidth(), height});
  }
  DrawScrollThumbs();
}

// Relies on the header height of the last SetScrollLayout. A row from 16 to 42 under a header of
// 20 yields 20 to 42, so a press on the header cannot hit the row.
Rect ListUserArea::BelowHeader(const Rect& row) const {
  return Intersection(row, Bounds().Moved(0, layout_.header_height));
}

void ListUserArea::DrawRow(const Rect& row, int index, std::string_view left,
                           std::string_view right, bool selected) {
  const Colour& ground = selected         ? palette_.selection
                         : index % 2 != 0 ? palette_.stripe
                                          : palette_.background;
  const DigitUnit unit(*this);
  FillRect(*this, row, ground);
  if (selected) FillRect(*this, {row.x, row.y, unit(3), row.height}, kLightBlue);

  DrawSetFont(host::FONT_STANDARD);
  const int y = CentredTextY(*this, row.y, row.height);
  int end = row.Right() - unit(kTextMargin);
  if (!right.empty()) {
    const Colour& colour = selected ? palette_.text_normal : palette_.text_faint;
    // `right` is drawn first because its left end, less a gap of 8 units, is where `left` has to
    // stop.
    end = UserAreaDrawTextRight(*this, {end, y}, right, {colour, ground}) - unit(8);
  }
  const int start = row.x + unit(kRowIndent);
  UserAreaDrawText(*this, {start, y}, FitTextToWidth(*this, left, end - start),
                   {selected ? palette_.ink : palette_.text_normal, ground});
}

void ListUserArea::DrawHeader(std::string_view title, std::string_view right) {
  // Takes the full width, not UsableWidth, since the vertical bar starts only below the header.
  const Rect header = {0, 0, GetWidth(), HeaderHeight()};
  const Colour& ground = palette_.panel_deep;
  FillRect(*this, header, ground);
  const int margin = ScaledLength(*this, kTextMargin);
  const int y = CentredTextY(*this, 0, header.height);
  UserAreaDrawText(*this, {margin, y}, title, {palette_.text_dim, ground});
  UserAreaDrawTextRight(*this, {header.Right() - margin, y}, right, {palette_.text_faint, ground});
}

}  // namespace kavel
