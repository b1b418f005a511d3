/*
 * Shows and edits a projector's calculation block: tabs choose the input quantity, a band below
 * holds its value and a table lists the results. Press sorts clicks into tabs and value zone;
 * arrows, drags and typed entries all end in SetCalcValue, which changes a copy of the shown block
 * and sends it. Drawing measures the label column first, and the same width places the zones that
 * Press and Timer test. While the selection is mixed, only a notice is drawn and presses are
 * refused.
 */
#include "plugin/configuration/calc_block_area.h"

#include <algorithm>
#include <utility>

#include "engine/base/number_text.h"
#include "engine/display/number_entry.h"
#include "plugin/interface/area_shapes.h"
#include "plugin/projector/projector.h"

namespace kavel {
namespace {

using host::Rect;

constexpr int kMinWidth = 150;
constexpr int kTabsHeight = 26;
constexpr int kBandHeight = 28;
constexpr int kHeadsHeight = 18;
constexpr int kTableTop = kTabsHeight + kBandHeight + kHeadsHeight;
constexpr int kRowHeight = 24;
constexpr int kRows = 5;
constexpr int kMargin = 8;
constexpr int kArrowWidth = 13;
constexpr int kLeastLabelWidth = 40;
constexpr int kTabs = kCalcInputs.size();

}  // namespace

CalcBlockArea::CalcBlockArea() : GadgetArea(PROJECTOR_CALC_BLOCK.type) {}

host::Size CalcBlockArea::GetMinSize() {
  // The table starts at 26 + 28 + 18 = 72, so five rows of 24 make the least height 192.
  return {kMinWidth, kTableTop + kRows * kRowHeight};
}

Rect CalcBlockArea::ValueZone() const {
  // The zone is the right half of what the label column leaves. In an area 300 wide with labels of
  // 80, it starts at 190 and is 110 wide.
  const int left = label_width_ + (GetWidth() - label_width_) / 2;
  return {left, kTabsHeight, GetWidth() - left, kBandHeight};
}

// What was typed for one quantity must not end up in another.
void CalcBlockArea::RecordChanged() {
  if (IsMixed() || Input().mode != edited_mode_) CancelCalcEdit();
  Redraw();
}

void CalcBlockArea::SetCalcMode(CalcMode mode) {
  CalcBlockData block = Shown();
  // The exchange yields the previous mode, so pressing the tab that is already selected sends
  // nothing.
  if (std::exchange(block.mode, mode) != mode) Send(block, false);
}

void CalcBlockArea::SetCalcValue(double stored, bool in_drag) {
  if (IsMixed()) return;  // a drag can make the projectors differ
  CalcBlockData block = Shown();
  SetCalcInput(block, stored);
  Send(block, in_drag);
}

bool CalcBlockArea::Press(host::PixelPoint at, const host::InputMessage& press) {
  if (IsMixed()) return false;
  if (ValueZone().Contains(at)) {
    PressValue(at.x, press.double_click);
    return true;
  }
  // An open entry is committed before the tab can change, because the commit converts it with the
  // unit of the current input. This also happens when the press hits nothing else.
  CommitCalcEdit();
  const Rect tabs = {label_width_, 0, GetWidth() - label_width_, kTabsHeight};
  if (!tabs.Contains(at)) return false;
  // Multiplying before dividing keeps the integer result exact: with three tabs over 210 pixels,
  // an offset of 100 gives 300 / 210, which is tab 1. Any offset below the width gives an index
  // below kTabs.
  SetCalcMode(kCalcInputs[(at.x - tabs.x) * kTabs / tabs.width].mode);
  return true;
}

void CalcBlockArea::PressValue(int x, bool double_click) {
  const Rect zone = ValueZone();
  // While an entry is open, the editor gets every press in the zone, even one on an arrow's place.
  if (Editor().IsOpen()) {
    Editor().Press(x, false);
  } else if (x < zone.x + kArrowWidth) {
    // The step is in stored units, as is the wanted value, so no conversion is needed.
    SetCalcValue(Wanted() - Input().arrow_step);
  } else if (x >= zone.Right() - kArrowWidth) {
    SetCalcValue(Wanted() + Input().arrow_step);
  } else if (double_click) {
    BeginCalcEdit();
  } else {
    DragValue(x);
  }
}

void CalcBlockArea::DragValue(int start_x) {
  // The value and step at the press are captured once, since Wanted() changes as the drag sends
  // values. Each position is computed from that start, so steps do not add up and moving back to
  // start_x restores the value. From 50 with a step of 0.5, 10 pixels to the right give 55.
  const auto value_at = [start_x, start = Wanted(), step = Input().drag_step](int x) {
    return start + (x - start_x) * step;
  };
  const ColumnDrag drag =
      FollowPointerColumn(start_x, [&](int x) { SetCalcValue(value_at(x), true); });
  if (!drag.last) return;
  // Escape ends the drag without a final value.
  if (drag.escaped) return TakeBackDrag();
  // Sends the last position again, this time not as part of a drag, to make it final.
  SetCalcValue(value_at(*drag.last));
}

void CalcBlockArea::TypeKey(const host::InputMessage& key) {
  const std::string typed = key.text.Utf8().substr(0, 1);
  // Only the first byte of the key's text is tested. A key that is refused or types nothing still
  // reaches the editor, with empty text, so it can act as a command there.
  const bool accepted = !typed.empty() && SignedEntryAccepts(Editor().Edit(), typed.front());
  Editor().HandleKey(key, accepted ? typed : "");
}

void CalcBlockArea::BeginCalcEdit() {
  const CalcUnit& unit = Input().unit;
  // Lets RecordChanged notice that the input has become another quantity while the entry is open.
  edited_mode_ = Input().mode;
  // The entry is in shown units and CommitCalcEdit multiplies by the same factor again. With 100
  // stored per shown unit, a stored 250 opens as 2.5.
  OpenEditor(FixedNumberText(Wanted() / unit.stored_per_shown, unit.typed_decimals));
}

void CalcBlockArea::CommitCalcEdit() {
  const std::optional<double> typed = CloseEditor();
  // Without a value from the editor, nothing is sent and the old one stays.
  if (typed) SetCalcValue(*typed * Input().unit.stored_per_shown);
}

void CalcBlockArea::Timer() {
  // The base class's timer has to run even when the hover state is not followed.
  NumberArea::Timer();
  if (Editor().IsOpen() || IsMixed()) return;
  const std::optional<host::AreaPointer> pointer = ReadPointer();
  const bool hover = pointer && ValueZone().Contains(pointer->at);
  // Redraws only when the pointer enters or leaves the zone, not at every tick.
  if (std::exchange(hover_, hover) != hover) Redraw();
}

void CalcBlockArea::Draw() {
  if (IsMixed()) {
    DrawLabel({kMargin, 0, GetWidth() - kMargin, kTabsHeight}, "Selection differs",
              {Colours().text_faint});
    return;
  }
  // Has to come first: the tabs, the band and the table are all laid out from label_width_.
  MeasureLabels();
  DrawTabs();
  DrawInputBand();
  DrawTable();
}

void CalcBlockArea::MeasureLabels() {
  int widest = 0;
  for (const CalcInput& input : kCalcInputs) {
    widest = std::max(widest, UserAreaTextWidth(*this, input.label));
  }
  // The widest label with a margin on both sides, but at most half the area and never below the
  // least width. A label of 70 gives 86 in an area 300 wide; in one of 60, the half is 30 and the
  // minimum raises it to 40.
  label_width_ = std::max(std::min(widest + 2 * kMargin, GetWidth() / 2), kLeastLabelWidth);
}

void CalcBlockArea::DrawTabs() {
  const GadgetPalette& colours = Colours();
  DrawLabel({kMargin, 0, label_width_ - kMargin, kTabsHeight}, "INPUT", {colours.text_dim});
  const int width = (GetWidth() - label_width_) / kTabs;
  for (int i = 0; i < kTabs; ++i) {
    const int left = label_width_ + i * width;
    // The last tab also takes the pixels that the division leaves over: three tabs over 220 would
    // be 73, 73 and 74 wide.
    const int right = i + 1 == kTabs ? GetWidth() : left + width;
    const Rect tab = Rect{left, 0, right - left, kTabsHeight}.Inset(2, 3);
    const bool selected = kCalcInputs[i].mode == Input().mode;
    FillRect(*this, tab,
             selected ? Mix(colours.background, kGadgetAccentDark, 0.22) : colours.header);
    DrawLabel(tab.Inset(3, 0), kCalcInputs[i].tab,
              {selected ? Mix(colours.text, kGadgetAccent, 0.5) : colours.text_dim,
               host::FONT_STANDARD, Align::kCentre});
    DrawFrameRect(*this, tab, selected ? kGadgetAccent : colours.rule);
  }
}

void CalcBlockArea::DrawInputBand() {
  FillRect(*this, {0, kTabsHeight, GetWidth(), kBandHeight},
           Mix(Colours().background, kGadgetAccentDark, 0.14));
  FillRect(*this, {0, kTabsHeight, 2, kBandHeight}, kGadgetAccentDark);
  DrawLabel({kMargin, kTabsHeight, label_width_ - 12, kBandHeight}, Input().label,
            {Colours().text_strong});

  const Rect box = ValueZone().Inset(2, 3);
  FillRect(*this, box, Colours().field);
  if (Editor().IsOpen()) {
    DrawEditor(box);
  } else {
    DrawValue(box);
  }
}

void CalcBlockArea::DrawValue(const Rect& box) {
  const TextStyle right = {Colours().text_strong, host::FONT_BOLD, Align::kRight};
  // On hover the number moves in by the width of an arrow, so that it does not run under the
  // \">\".
  DrawLabel(box.Inset(hover_ ? 6 + kArrowWidth : 6, 0), FormatCalcValue(Input().unit, Wanted()),
            right);
  if (hover_) {
    DrawLabel(box.Inset(5, 0), "<", {right.colour, right.font});
    DrawLabel(box.Inset(5, 0), ">", right);
  }
  DrawFrameRect(*this, box, kGadgetAccent);
}

void CalcBlockArea::DrawEditor(const Rect& box) {
  const Colour selection = ThemeColourOr(host::COLOR_SELECTION, {0.2, 0.45, 0.95});
  DrawSetFont(host::FONT_BOLD);
  const int y = CentredTextY(*this, box.y, box.height);
  // Keeps a text longer than the box inside it. The region has to be cleared again below, or it
  // would also cut off later drawing.
  SetClippingRegion(box);
  Editor().Draw({box.x + 5, y}, {Colours().field_text, {}},
                {ThemeColourOr(host::COLOR_TEXT_SELECTED, {1, 1, 1}), selection});
  // The caret is left out while text is selected.
  if (const std::optional<int> x = Editor().CaretX(); x && !Editor().Edit().HasSelection()) {
    FillRect(*this, LineAt(*x, y, 1), Colours().field_text);
  }
  ClearClippingRegion();
  UserAreaDrawRoundRectOutline(*this, box, selection);
  DrawFrameRect(*this, box.Inset(1, 1), selection);
}

void CalcBlockArea::DrawTable() {
  const GadgetPalette& colours = Colours();
  // The columns split at the left edge of the value zone, so the right one lines up with the box
  // above it.
  const int split = ValueZone().x;
  const int heads_top = kTableTop - kHeadsHeight;
  const TextStyle head = {colours.text_dim, host::FONT_STANDARD, Align::kRight};
  DrawLabel({0, heads_top, split - kMargin, kHeadsHeight}, "FROM SCENE", head);
  DrawLabel({split, heads_top, GetWidth() - split - kMargin, kHeadsHeight}, "TO HONOUR IT", head);
  FillRect(*this, {0, kTableTop - 1, GetWidth(), 1}, colours.rule);

  int y = kTableTop;
  for (const CalcRow& row : CalcBlockRows(Shown())) {
    // The first row needs no rule, as the line under the heads already separates it.
    if (y > kTableTop) {
      FillRect(*this, {0, y, GetWidth(), 1}, Mix(colours.background, colours.rule, 0.5));
    }
    DrawLabel({kMargin, y, label_width_ - 12, kRowHeight}, row.label, {colours.text_dim});
    DrawCalcCell({label_width_, y, split - label_width_, kRowHeight}, row.from_scene);
    DrawCalcCell({split, y, GetWidth() - split, kRowHeight}, row.to_honour);
    y += kRowHeight;
  }
}

void CalcBlockArea::DrawCalcCell(const Rect& cell, std::string_view text) {
  // A row without a figure for this column gets a faint dash, so the cell does not look
  // unfinished.
  if (text.empty()) {
    DrawLabel(cell, "-", {Colours().Shade(0.22), host::FONT_STANDARD, Align::kCentre});
  } else {
    DrawLabel({cell.x + 4, cell.y, cell.width - 4 - kMargin, cell.height}, text,
              {Colours().text_strong, host::FONT_BOLD, Align::kRight});
  }
}

}  // namespace kavel
