// The drags of the manager's list.
#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <limits>
#include <numbers>
#include <utility>

#include "host/loop/events.h"
#include "plugin/manager/row_list.h"

namespace kavel {
namespace {

// Pixels, horizontal plus vertical, that still count as a click.
constexpr int kRowDeadZone = 4;
constexpr int kMoveDeadZone = 2;

constexpr double kWidthSharePerPixel = 0.008;
constexpr double kLeastWidthShare = 0.05;
constexpr double kDegreesPerPixel = 0.5;

constexpr int kIdleMilliseconds = 1;
constexpr int kScrollStepMilliseconds = 15;

// Truncates; 0 for NaN, which a damaged document may hold.
std::int32_t ActionValue(double value) {
  constexpr double kLimit = std::numeric_limits<std::int32_t>::max();
  // Clamped before the cast, because converting a double outside the integer's range is undefined.
  return std::isnan(value) ? 0 : static_cast<std::int32_t>(std::clamp(value, -kLimit, kLimit));
}

// Scales the width at the press: 100 cm and 50 pixels give a share of 1.4, so 140. At -200 pixels
// the share would be negative and is held at 0.05, so 5. Adding 0.5 turns the truncation into
// rounding, and the result is at least 1.
std::int32_t DraggedWidth(double centimetres, double pixels) {
  const double share = std::max(kLeastWidthShare, 1 + pixels * kWidthSharePerPixel);
  return ActionValue(std::max(1.0, share * centimetres) + 0.5);
}

// The result is in hundredths of a degree, so that an integer can carry it: from 0 radians, 31
// pixels give 15.5 degrees and thus 1550.
std::int32_t DraggedBanking(double radians, double pixels) {
  return ActionValue((radians * 180 / std::numbers::pi + pixels * kDegreesPerPixel) * 100);
}

}  // namespace

// Picks the gesture by the column under the press and runs it to its end. False leaves the press
// to the base class, as for a double click on a name or a click on a group's name. `row` must not
// be used once a gesture has sent an action.
bool ManagerListArea::RunGesture(const host::InputMessage& press) {
  const host::PixelPoint at = Global2Local(press.screen);
  const std::optional<HitRegion> region = RegionAt(at);
  const ManagerRow* row = region ? RowAtIndex(Rows(), region->value) : nullptr;
  if (row == nullptr) return false;
  const ManagerAction column{region->action};
  const int index = region->value;

  // Tested before the drag, which would otherwise swallow the second press of a double click.
  if (column == kDragBanking && press.double_click) {
    SendAction({.action = kResetBanking, .value = index});
  } else if (column == kDragWidth || column == kDragBanking) {
    ValueDrag(column, index);
  } else if (column == kFocusProjector) {
    MoveDrag(index);
  } else if (FindSwitch(column) != nullptr) {
    PaintToggle(column, index);
  } else if (column == kSelectRow && !press.double_click && !row->IsGroup()) {
    DragRow(at, index);
  } else {
    return false;
  }
  return true;
}

void ManagerListArea::ValueDrag(ManagerAction column, int index) {
  // A copy, because the first action may replace the rows. Each step is worked out from these
  // values, so rounding errors do not add up.
  const ProjectorManagerState start = Rows()[index].state;
  SendAction({.action = kBeginValueDrag, .value = index, .value2 = column});
  double moved = 0;
  while (const std::optional<host::MouseDragStep> step = MouseDrag()) {
    // The values are sent rounded, so even a step without a movement would change them.
    if (step->dx == 0) continue;
    // Sums the steps with the sign turned, so `moved` is the whole distance since the press.
    moved -= step->dx;
    SendAction({.action = column,
                .value = index,
                .value2 = column == kDragWidth ? DraggedWidth(start.screen_width, moved)
                                               : DraggedBanking(start.banking, moved)});
  }
  const bool escaped = !MouseDragEnd();
  // Sent even if nothing moved, so that each begun drag is closed. The flag tells a drag that was
  // broken off from one that was finished.
  SendAction({.action = kEndValueDrag, .value = index, .value2 = escaped});
}

void ManagerListArea::MoveDrag(int index) {
  SendAction({.action = kBeginMoveDrag, .value = index});
  double x = 0;
  double y = 0;
  bool moved = false;
  while (const std::optional<host::MouseDragStep> step = MouseDrag()) {
    x -= step->dx;
    y -= step->dy;
    // Once set, it stays set, so the target can be brought back to its start. The sum must exceed
    // 2, and the first step sent includes the distance covered inside the dead zone.
    moved |= std::abs(x) + std::abs(y) > kMoveDeadZone;
    if (!moved) continue;
    SendAction({.action = kMoveDragStep,
                .value = index,
                .value2 = ActionValue(std::round(x)),
                .value3 = ActionValue(std::round(y))});
  }
  const bool escaped = !MouseDragEnd();
  SendAction({.action = kEndMoveDrag, .value = index, .value2 = escaped});
}

void ManagerListArea::DragRow(host::PixelPoint press, int index) {
  // Kept in the content, where the painter can show it and SetRows can end it if the row
  // disappears. That is why the loop below tests it each time.
  content_.drag = RowDrag{.dragged = Rows()[index]};
  for (auto at = HeldPointer(); at && content_.drag; at = HeldPointer()) FollowRowDrag(press, *at);
  // Taken out before an action is sent, so that the redraw and the new rows no longer find a
  // running drag.
  const std::optional<RowDrag> drag = std::exchange(content_.drag, std::nullopt);
  Redraw();
  if (!drag) return;
  const int row = FindRow(Rows(), drag->dragged).value_or(-1);
  // The pointer did not leave the dead zone, so this was a click, and the row is selected on
  // release.
  if (!drag->pointer) {
    SendAction({.action = kSelectRow, .value = row});
  } else if (drag->target) {
    SendAction({.action = kDropRows, .value = row, .value2 = drag->target->row});
  }
}

void ManagerListArea::FollowRowDrag(host::PixelPoint press, host::PixelPoint at) {
  RowDrag& drag = *content_.drag;
  const bool moving =
      drag.pointer || std::abs(at.x - press.x) + std::abs(at.y - press.y) > kRowDeadZone;
  // Scrolling counts as a movement: under a pointer at rest the rows still shift, and the target
  // has to be found again.
  const bool scrolled = moving && AutoScroll(at);
  if (!moving || (!scrolled && drag.pointer == at)) {
    host::GeSleep(kIdleMilliseconds);
    return;
  }
  drag.pointer = at;
  drag.target.reset();
  // Outside the rows' area there is no target, and a release there does nothing. Inside it but
  // below the last row, RowUnder is empty, which aims out of every group.
  if (BelowHeader(Bounds()).Contains(at)) drag.UpdateDropTarget(Rows(), RowUnder(at.y));
  Redraw();
}

void ManagerListArea::PaintToggle(ManagerAction column, int index) {
  const std::optional<bool> before = SwitchOfRow(index, column);
  // A copy to recognise the row by, since the action may replace the list.
  const ManagerRow pressed = Rows()[index];
  SendAction({.action = kPaintFirst, .value = index, .value2 = column});
  // If the row was stale, another one has its index now.
  if (FindRow(Rows(), pressed) != index) return;
  const std::optional<bool> after = SwitchOfRow(index, column);
  // If the press did not change the switch, as on a refused edit, dragging on paints nothing.
  const bool paints = after && after != before;

  int reached = index;
  bool painted = false;
  while (const std::optional<host::PixelPoint> at = HeldPointer()) {
    AutoScroll(*at);
    // Holds the pointer between the header and the lower edge, so a drag beyond either still
    // reaches the outermost visible row. Below the last row the painting stays where it is.
    const int y = std::max(heights_.header, std::min(at->y, GetHeight() - 1));
    const int row = RowUnder(y).value_or(reached);
    if (paints && row != reached) {
      // Passes the old row as the start and stores the new one, so a fast pointer that skips rows
      // still paints those between.
      painted |= PaintRows(column, *after, std::exchange(reached, row), row);
    } else {
      host::GeSleep(kIdleMilliseconds);
    }
  }
  if (painted) SendAction({.action = kEndPaint, .value = index});
}

bool ManagerListArea::PaintRows(ManagerAction column, bool state, int from, int to) {
  bool painted = false;
  for (int row = from; row != to;) {
    // Steps before it paints, so the start is left out: from 3 to 6 visits 4, 5 and 6, and from 6
    // to 3 visits 5, 4 and 3.
    row += to > from ? 1 : -1;
    // Skips rows that already have the state, and also those without a value, because an empty
    // optional differs from both.
    if (SwitchOfRow(row, column) != !state) continue;
    SendAction({.action = kPaintNext, .value = row, .value2 = column, .value3 = state});
    painted = true;
  }
  return painted;
}

std::optional<host::PixelPoint> ManagerListArea::HeldPointer() {
  const std::optional<host::AreaPointer> pointer = ReadPointer();
  return pointer && pointer->held ? std::optional(pointer->at) : std::nullopt;
}

bool ManagerListArea::AutoScroll(host::PixelPoint at) {
  if (at.x < 0 || at.x >= GetWidth()) return false;
  const int edge = heights_.projector / 2;
  // The edge zones are half a projector row deep: with rows of 24 pixels, 12 at each end and steps
  // of 8. A pointer above the header or below the area scrolls too.
  const int direction = at.y < heights_.header + edge ? -1 : at.y >= GetHeight() - edge ? 1 : 0;
  const int before = ScrollOffset().y;
  ScrollTo({0, before + direction * (heights_.projector / 3)});
  // Read back, because the offset stays the same at the end of the list or in the middle zone, and
  // the caller must not take that for a scroll.
  if (ScrollOffset().y == before) return false;
  Redraw();
  host::GeSleep(kScrollStepMilliseconds);
  return true;
}

std::optional<int> ManagerListArea::RowUnder(int y) const {
  // Adds the scrolled distance: y 50 in a list scrolled by 120 asks for 170.
  return heights_.RowAt(Rows(), y + ScrollOffset().y);
}

std::optional<bool> ManagerListArea::SwitchOfRow(int index, ManagerAction column) const {
  const ManagerRow* row = RowAtIndex(Rows(), index);
  return row == nullptr ? std::nullopt : row->Switch(column);
}

}  // namespace kavel
