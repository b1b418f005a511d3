/*
 * Holds what the list shows and sorts its input. Draw measures the rows and registers a hit region
 * for each cell that the painter reports; hovering and presses are then looked up in those
 * regions. An open rename gets keys and left presses first, then come the gestures, then the base
 * class. Nothing in the scene is edited here: SendAction passes each request to the dialog, which
 * may call SetRows before it returns.
 */
#include "plugin/manager/row_list.h"

#include <utility>

namespace kavel {
namespace {

constexpr int kTickMilliseconds = 80;

}  // namespace

bool ManagerListArea::Init() {
  EndRename();  // of an earlier window
  SetTimer(kTickMilliseconds);
  return ListUserArea::Init();
}

void ManagerListArea::SetRows(std::vector<ManagerRow> rows) {
  // Most refreshes may bring nothing new; equal rows end here without a redraw and leave a drop
  // target alone.
  if (rows == content_.rows) return;
  content_.rows = std::move(rows);
  if (content_.rename && !FindRow(Rows(), content_.rename->Row())) EndRename();
  // The target holds an index into the old rows, so it is dropped even if the dragged row is still
  // there.
  if (content_.drag) content_.drag->target.reset();
  if (content_.drag && !FindRow(Rows(), content_.drag->dragged)) content_.drag.reset();
  Redraw();
}

void ManagerListArea::Draw() {
  const DigitUnit unit(*this);
  // Kept in a member because the gestures need the heights between two draws.
  heights_ = RowHeights::Measure(*this);
  SetScrollLayout({.content = {0, heights_.header + heights_.Of(Rows()) + unit(4)},
                   .header_height = heights_.header});
  const ListCanvas canvas = {
      .area = *this,
      .colours = Colours(),
      .unit = unit,
      .columns = ColumnLayout(unit, UsableWidth()),
      .heights = heights_,
      .scroll = ScrollOffset().y,
      .icons = icons_,
      .add_hit = [this](const host::Rect& rect, ManagerAction action, int index) {
        // Cut at the header, so that a row scrolled behind it does not take clicks there.
        AddHit(BelowHeader(rect), action, index);
      }};
  PaintList(canvas, content_);
  DrawScrollThumbs();
}

void ManagerListArea::Timer() {
  if (content_.rename) content_.rename->Text().Blink();
  const std::optional<host::AreaPointer> pointer = ReadPointer();
  if (!pointer) return;
  const std::optional<HitRegion> region = RegionAt(pointer->at);
  const HoveredCell hover = region ? HoveredCell{region->value, region->action} : HoveredCell{};
  // Redraws when the pointer enters another cell, not at every tick.
  if (std::exchange(content_.hover, hover) != hover) Redraw();
}

bool ManagerListArea::InputEvent(const host::BaseContainer& message) {
  const auto input = host::InputMessage::From(message);
  // Stored before any action is sent, so that its handler can ask ExtendsSelection.
  extends_selection_ = input.Shift() || input.Ctrl();
  if (input.IsKey()) return content_.rename && RenameKey(input);
  if (input.IsMouse(host::BFM_INPUT_MOUSELEFT)) {
    // While a name is edited, a left press moves the caret or asks for a commit and is then used
    // up, so it cannot start a drag as well.
    if (content_.rename) {
      RenamePress(input);
      return true;
    }
    if (RunGesture(input)) return true;
  }
  return ListUserArea::InputEvent(message);
}

void ManagerListArea::OnClick(host::PixelPoint, bool right_button) {
  // No row has the index -1, so the dialog passes on a null row.
  if (!right_button) SendAction({.action = kSelectRow, .value = -1});
}

void ManagerListArea::BeginRename(int index) {
  // Replaces a rename that is still open, and drops its text.
  if (const ManagerRow* row = RowAtIndex(Rows(), index)) content_.rename.emplace(*this, *row);
}

std::string ManagerListArea::EndRename() {
  if (!content_.rename) return {};
  // Copied first, because the reset destroys the field that holds the text.
  std::string typed = content_.rename->Text().Edit().text;
  content_.rename.reset();
  Redraw();
  return typed;
}

bool ManagerListArea::RenameKey(const host::InputMessage& key) {
  if (key.IsKey(host::KEY_ESC)) {
    EndRename();
  } else if (key.IsKey(host::KEY_ENTER)) {
    RequestCommit();
  } else {
    return content_.rename->Text().HandleKey(key, key.text.Utf8());
  }
  return true;
}

void ManagerListArea::RenamePress(const host::InputMessage& press) {
  const host::PixelPoint at = Global2Local(press.screen);
  if (content_.rename->Contains(at)) {
    content_.rename->Text().Press(at.x, press.Shift());
  } else {
    RequestCommit();
  }
}

void ManagerListArea::RequestCommit() {
  // The row is looked up again, since its index may have changed while the field was open; -1 if
  // it is gone.
  SendAction(
      {.action = kCommitRename, .value = FindRow(Rows(), content_.rename->Row()).value_or(-1)});
}

}  // namespace kavel
