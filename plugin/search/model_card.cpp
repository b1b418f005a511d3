/*
 * Draws the current model's card as rows of two text lines each, and turns a left drag that starts
 * near a side edge into width messages. Draw derives one row height, reports the total as scroll
 * content and then draws the rows that overlap the area. InputEvent and Message both ask EdgeAt,
 * so the resize cursor shows exactly where a drag can start. The drag changes no width itself: it
 * sends previews while the mouse moves and one final width at the end.
 */
#include "plugin/search/model_card.h"

#include <algorithm>
#include <utility>

#include "engine/base/text.h"

namespace kavel {
namespace {

using host::PixelPoint;
using host::Rect;

// These follow the font.
constexpr int kMargin = 10;
constexpr int kGripWidth = 4;

}  // namespace

void ModelCardArea::Draw() {
  const std::vector<SpecRow>& rows = State().current.card;
  // DrawSpecRow uses 4 pixels above the label and 2 between the label and the figure. That leaves
  // 5 below, the last of them for the rule. A 14 pixel line gives rows of 39.
  const int pitch = 2 * LineHeight() + 11;
  SetScrollLayout({.content = {0, pitch * static_cast<int>(rows.size())}, .bar_inset = Scaled(5)});
  RuleAt(0, Bounds());
  RuleAt(GetWidth() - 1, Bounds());

  if (rows.empty()) {
    Text({Scaled(kMargin), 8}, "Select a projector.", Colours().text_normal);
    Text({Scaled(kMargin), LineHeight() + 12}, "Double click one to add it.", Colours().text_dim);
  } else {
    Rect place = {0, -ScrollOffset().y, UsableWidth() - 1, pitch};
    for (const SpecRow& row : rows) {
      if (place.Bottom() > 0 && place.y < GetHeight()) DrawSpecRow(row, place);
      place.y += pitch;
    }
    DrawCardGrip(0);
    DrawCardGrip(GetWidth() - 1);
  }
  DrawScrollThumbs();
  DrawPageFrame(kFrameBottom);
}

void ModelCardArea::DrawSpecRow(const SpecRow& row, const Rect& place) {
  const Rect line = Rect{0, place.y + 4, place.width, LineHeight()}.Inset(Scaled(kMargin), 0);
  TextInBox(line, UppercaseAscii(row.label), Colours().text_dim);
  DrawFigure(line.Moved(0, LineHeight() + 2), row.value, row.unit);
  RuleBelow(place);
}

void ModelCardArea::DrawCardGrip(int x) {
  Fill({x, GetHeight() / 2 - Scaled(16), 1, Scaled(32)}, Colours().text_dim);
}

std::optional<CardEdge> ModelCardArea::EdgeAt(PixelPoint at) {
  if (at.x <= Scaled(kGripWidth)) return CardEdge::kLeft;
  if (at.x >= GetWidth() - 1 - Scaled(kGripWidth)) return CardEdge::kRight;
  return std::nullopt;
}

bool ModelCardArea::InputEvent(const host::BaseContainer& message) {
  const auto input = host::InputMessage::From(message);
  const std::optional<CardEdge> edge = EdgeAt(Global2Local(input.screen));
  if (!edge || !input.IsMouse(host::BFM_INPUT_MOUSELEFT)) return SearchArea::InputEvent(message);
  DragCardEdge(*edge);
  return true;
}

void ModelCardArea::DragCardEdge(CardEdge edge) {
  const auto side = static_cast<std::int32_t>(edge);
  const int start = GetWidth();
  int width = start;
  double wanted = start;
  while (const std::optional<host::MouseDragStep> step = MouseDrag()) {
    // A positive dx widens the card at its left edge and narrows it at its right one. The sum is
    // not clamped, so a pointer that overshoots the minimum has to come back the same distance
    // before the width changes again.
    wanted += edge == CardEdge::kLeft ? step->dx : -step->dx;
    const int now = std::max(Scaled(kMinCardWidth), static_cast<int>(wanted));
    if (std::exchange(width, now) != now) Send(SearchAction::kPreviewSplit, side, width);
  }
  // A cancelled drag sends the starting width instead of nothing, because the handler of
  // kApplySplit is also what removes the guide lines of the previews.
  Send(SearchAction::kApplySplit, side, MouseDragEnd() ? width : start);
}

bool ModelCardArea::Message(const host::BaseContainer& message, host::BaseContainer& result) {
  const std::optional<PixelPoint> pointer = CursorRequest(*this, message);
  if (pointer && EdgeAt(*pointer)) return AnswerCursor(result, host::MOUSE_ARROW_H);
  return SearchArea::Message(message, result);
}

}  // namespace kavel
