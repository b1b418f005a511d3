/*
 * Maps the action numbers that the areas send to the edits that carry them out. RunManagerAction
 * finds the table entry, checks that the row or drag it needs is there, and only then calls its
 * function, so most functions use both without a check. A drag spans several calls: a begin action
 * fills the caller's drag slot, the steps work on it, and the end action empties it. The context
 * menu goes its own way through OpenRowMenu.
 */
#include "plugin/manager/action_table.h"

#include <algorithm>
#include <iterator>
#include <numbers>
#include <string>
#include <utility>

#include "plugin/manager/columns.h"
#include "plugin/manager/group_edits.h"
#include "plugin/manager/row_edits.h"
#include "plugin/manager/row_menu.h"
#include "plugin/manager/stored_groups.h"
#include "plugin/manager/switch_edits.h"

namespace kavel {
namespace {

// For the edits that take nothing from the action but its row.
template <Outcome (*kEdit)(const Listing&, const ManagerRow&)>
Outcome OnRow(const ActionCall& call) {
  // The row is dereferenced unchecked, so a table entry that uses this must ask for Needs::kRow.
  return kEdit(call.listing, *call.row);
}

template <Outcome (*kEdit)(const Listing&)>
Outcome OnListing(const ActionCall& call) {
  return kEdit(call.listing);
}

Outcome CutAll(const ActionCall& call) {
  return ToggleCutAll(call.listing.document);
}

Outcome Fold(const ActionCall& call) {
  if (!call.row->IsGroup()) return Outcome::kNothing;
  return ToggleGroupFolded(call.listing.document, call.row->name);
}

Outcome Select(const ActionCall& call) {
  // The row may be null here, because a press on the empty part of the list also arrives as this
  // action. A double click opens the name field for rows other than groups, and the press still
  // selects.
  if (call.action.double_click && call.row != nullptr && !call.row->IsGroup()) {
    call.list.BeginRename(call.action.value);
  }
  return SelectRow(call.listing, call.row, call.list.ExtendsSelection());
}

Outcome CommitRename(const ActionCall& call) {
  const ManagerRow& row = *call.row;
  const std::string name = call.list.EndRename();
  // An empty or unchanged name leaves the document alone, but the list is still reported as
  // changed because the name field has ended.
  if (name.empty() || name == row.name) return Outcome::kListChanged;
  return row.IsGroup() ? RenameGroupInDocument(call.listing.document, row.name, name)
                       : RenameRowProjector(call.listing, row, name);
}

Outcome Drop(const ActionCall& call) {
  // A target index of -1, for a drop below all rows, is not refused here but passed on through
  // RowAtIndex.
  return DropRows(call.listing, *call.row, RowAtIndex(call.listing.rows, call.action.value2));
}

Outcome Toggle(const ActionCall& call) {
  // The switch actions share this function; the action's own number tells ToggleRowSwitch which
  // switch is meant.
  return ToggleRowSwitch(call.listing, *call.row, ManagerAction{call.action.action});
}

Outcome PaintFirst(const ActionCall& call) {
  return PaintToggleFirst(call.listing, *call.row, ManagerAction{call.action.value2});
}

Outcome PaintNext(const ActionCall& call) {
  // Unlike the first step, this one is given the new state, so the rows painted over all take the
  // same state instead of each flipping its own.
  return PaintToggleNext(call.listing, *call.row, ManagerAction{call.action.value2},
                         call.action.value3 != 0);
}

// The steps only redrew the view; the host still needs its change event.
Outcome EndPaint(const ActionCall&) {
  return Outcome::kSceneChanged;
}

Outcome BeginValueDrag(const ActionCall& call) {
  // An earlier drag is dropped before anything can fail. If this press is refused, the steps that
  // follow find no drag and do nothing, rather than changing the earlier projector.
  call.drag.reset();
  const host::BaseObject* projector = call.row->Projector(call.listing.document);
  if (projector == nullptr) return Outcome::kNothing;
  if (IsLocked(projector)) return Outcome::kLocked;
  call.drag.emplace(*projector);
  return Outcome::kNothing;
}

Outcome BeginMoveDrag(const ActionCall& call) {
  call.drag.reset();
  const host::BaseObject* projector = call.row->Projector(call.listing.document);
  if (projector != nullptr && !IsLocked(projector)) {
    call.drag = ProjectorDrag::OfTarget(call.listing.document, *projector);
  }
  // A drag that has begun selects its row alone. If there is no projector, it is locked, or
  // OfTarget gives no drag, the press focuses the row's projector instead.
  return call.drag ? SelectRow(call.listing, call.row, false)
                   : FocusRowProjector(call.listing, *call.row);
}

Outcome DragWidth(const ActionCall& call) {
  return call.drag->SetRowScreenWidth(call.listing.document, call.action.value2);
}

Outcome DragBanking(const ActionCall& call) {
  // A value of 9000 is 90 degrees, or about 1.571 radians. Dividing by 100.0 keeps the hundredths.
  const double radians = call.action.value2 / 100.0 * std::numbers::pi / 180;
  return call.drag->SetRowAngle(call.listing.document, PROJECTOR_BANK, radians);
}

Outcome DragTarget(const ActionCall& call) {
  return call.drag->MoveDragStep(call.listing.document, call.action.value2, call.action.value3);
}

Outcome EndDrag(const ActionCall& call) {
  // Takes the drag out of the slot before ending it, so no later step can reach a finished drag. A
  // nonzero value2 means that Escape ended it.
  ProjectorDrag drag = *std::exchange(call.drag, std::nullopt);
  return call.action.value2 != 0 ? drag.Cancel(call.listing.document)
                                 : drag.Finish(call.listing.document);
}

// What an action cannot run without. A press that was refused starts no drag.
enum class Needs { kNothing, kRow, kDrag };

// One line of the table. `needs` must name whatever `run` dereferences, since nothing else checks
// it.
struct Handler {
  ManagerAction action;
  Needs needs;
  Outcome (*run)(const ActionCall&);
  bool continues_gesture = false;
};

// Gives the bare flag in the table a readable name; entries without it keep the default, false.
constexpr bool kLaterStep = true;

// clang-format off
constexpr Handler kHandlers[] = {
  {kCutAll,           Needs::kNothing, CutAll},
  {kGroupSelection,   Needs::kNothing, OnListing<GroupSelection>},
  {kUngroupSelection, Needs::kNothing, OnListing<UngroupSelection>},
  {kSelectRow,        Needs::kNothing, Select},
  {kFoldGroup,        Needs::kRow,     Fold},
  {kCommitRename,     Needs::kRow,     CommitRename},
  {kDropRows,         Needs::kRow,     Drop},
  {kPickColour,       Needs::kRow,     OnRow<PickRowColour>},
  {kFocusProjector,   Needs::kRow,     OnRow<FocusRowProjector>},
  {kToggleCamera,     Needs::kRow,     OnRow<ToggleRowCamera>},
  {kResetBanking,     Needs::kRow,     OnRow<ResetRowBanking>},
  {kToggleActive,     Needs::kRow,     Toggle},
  {kToggleLamp,       Needs::kRow,     Toggle},
  {kToggleLock,       Needs::kRow,     Toggle},
  {kToggleSolo,       Needs::kRow,     Toggle},
  {kPaintFirst,       Needs::kRow,     PaintFirst},
  {kPaintNext,        Needs::kRow,     PaintNext,   kLaterStep},
  {kEndPaint,         Needs::kNothing, EndPaint,    kLaterStep},
  {kBeginValueDrag,   Needs::kRow,     BeginValueDrag},
  {kDragWidth,        Needs::kDrag,    DragWidth,   kLaterStep},
  {kDragBanking,      Needs::kDrag,    DragBanking, kLaterStep},
  {kEndValueDrag,     Needs::kDrag,    EndDrag,     kLaterStep},
  {kBeginMoveDrag,    Needs::kRow,     BeginMoveDrag},
  {kMoveDragStep,     Needs::kDrag,    DragTarget,  kLaterStep},
  {kEndMoveDrag,      Needs::kDrag,    EndDrag,     kLaterStep},
};
// clang-format on

constexpr const Handler* FindHandler(std::int32_t action) {
  // A linear search that yields null for an unknown number. It is constexpr so that the check of
  // the columns below can run while compiling.
  const auto found = std::ranges::find(kHandlers, action, &Handler::action);
  return found == std::end(kHandlers) ? nullptr : found;
}

// Demands a handler for the column's action and compares both ways: a column with a toggle must
// run Toggle, and one without must not.
constexpr bool HasItsEdit(const Column& column) {
  const Handler* handler = FindHandler(column.action);
  return handler != nullptr && column.toggle.has_value() == (handler->run == Toggle);
}
// A new column whose action has no table entry stops the build here.
static_assert(std::ranges::all_of(kColumns, HasItsEdit), "a click in a column does nothing");

}  // namespace

Outcome RunManagerAction(const ActionCall& call) {
  const Handler* handler = FindHandler(call.action.action);
  if (handler == nullptr) return Outcome::kNothing;
  if (handler->needs == Needs::kRow && call.row == nullptr) return Outcome::kNothing;
  // After a press on a locked projector, for example, the kDragWidth steps end here.
  if (handler->needs == Needs::kDrag && !call.drag) return Outcome::kNothing;
  return handler->run(call);
}

Outcome OpenRowMenu(const ActionCall& call) {
  if (call.row == nullptr) return Outcome::kNothing;
  // The same list builds the menu and interprets the choice, so both work from the same groups.
  const GroupList groups = ListedGroups(&call.listing.document);
  const std::int32_t item = host::ShowPopupMenu(RowMenu(*call.row, groups));
  if (item == kMenuSelectMembers) {
    return SelectRow(call.listing, call.row, call.list.ExtendsSelection());
  }
  // Selecting and renaming are handled here because they need the list area; any other result goes
  // on to the group edits.
  if (item != kMenuRename) return ApplyGroupMenuItem(call.listing, *call.row, groups, item);
  call.list.BeginRename(call.action.value);
  // Nothing has changed yet: the new name arrives later as kCommitRename.
  return Outcome::kNothing;
}

bool ContinuesGesture(std::int32_t action) {
  const Handler* handler = FindHandler(action);
  return handler != nullptr && handler->continues_gesture;
}

}  // namespace kavel
