#include "plugin/manager/manager_dialog.h"

#include <algorithm>
#include <numbers>
#include <utility>

#include "host/loop/events.h"
#include "host/viewport/redraw.h"
#include "plugin/manager/group_edits.h"
#include "plugin/manager/manager.h"
#include "plugin/manager/row_edits.h"
#include "plugin/manager/row_menu.h"
#include "plugin/manager/stored_groups.h"
#include "plugin/manager/switch_edits.h"

namespace kavel {
namespace {

constexpr int kRefreshMilliseconds = 140;

// These follow a press that may have been refused, so they must leave its notice standing.
bool ContinuesGesture(std::int32_t action) {
  constexpr ManagerAction kLaterSteps[] = {kDragWidth,   kDragBanking, kEndValueDrag, kMoveDragStep,
                                           kEndMoveDrag, kPaintNext,   kEndPaint};
  return std::ranges::count(kLaterSteps, action) > 0;
}

}  // namespace

bool ProjectorManagerDialog::CreateLayout() {
  SetTitle("Projector Manager");
  AddUserArea(kManagerHeader, host::BFH_SCALEFIT, header_);
  AddUserArea(kManagerList, host::BFH_SCALEFIT | host::BFV_SCALEFIT, list_);
  AddUserArea(kManagerButtons, host::BFH_SCALEFIT, buttons_);
  return true;
}

bool ProjectorManagerDialog::InitValues() {
  Refresh();
  SetTimer(kRefreshMilliseconds);
  return true;
}

bool ProjectorManagerDialog::CoreMessage(std::int32_t id, const host::BaseContainer& message) {
  if (id == host::EVMSG_CHANGE) refresh_pending_ = true;
  return GeDialog::CoreMessage(id, message);
}

void ProjectorManagerDialog::Timer() {
  if (std::exchange(refresh_pending_, false)) Refresh();
}

void ProjectorManagerDialog::Refresh() {
  const host::BaseDocument* document = host::GetActiveDocument();
  // Another document may have a group of the same name.
  if (std::exchange(listed_document_, document) != document) list_.EndRename();
  ManagerModel model;
  if (document != nullptr) {
    model = ReadManagerModel(*document);
    header_.SetCount(model.count);
  }
  const bool any_selected = std::ranges::any_of(model.rows, &ManagerRow::selected);
  buttons_.SetButtons(
      {{"Group", kGroupSelection, any_selected}, {"Ungroup", kUngroupSelection, any_selected}});
  list_.SetRows(std::move(model.rows));
}

bool ProjectorManagerDialog::Command(std::int32_t id, const host::BaseContainer& message) {
  if (id < kManagerHeader || id > kManagerButtons) return GeDialog::Command(id, message);
  host::BaseDocument* document = host::GetActiveDocument();
  if (document == nullptr) return true;
  const AreaAction action = ReadAreaAction(message);
  if (!ContinuesGesture(action.action)) buttons_.SetStatus("");

  // A copy, because the list may be refreshed while a menu or a chooser is open.
  const std::vector<ManagerRow> rows = list_.Rows();
  const Listing listing = {*document, rows};
  Follow(id == kManagerList ? HandleListAction(listing, action) : HandleAction(listing, action));
  return true;
}

Outcome ProjectorManagerDialog::HandleListAction(const Listing& listing, const AreaAction& action) {
  const ManagerRow* row = RowAtIndex(listing.rows, action.value);
  if (row == nullptr) {
    return action.right_button ? Outcome::kNothing : HandleAction(listing, action);
  }
  const bool stale = row->IsGroup() ? &listing.document != listed_document_
                                    : row->Projector(listing.document) == nullptr;
  if (stale) return Outcome::kListChanged;
  if (action.right_button) return OpenRowMenu(listing, *row, action.value);
  return HandleRowAction(listing, *row, action);
}

// The actions that need no row.
Outcome ProjectorManagerDialog::HandleAction(const Listing& listing, const AreaAction& action) {
  switch (action.action) {
    case kCutAll:
      return ToggleCutAll(listing.document);
    case kSelectRow:
      return SelectRow(listing, nullptr, false);
    case kGroupSelection:
      return GroupSelection(listing);
    case kUngroupSelection:
      return UngroupSelection(listing);
    case kEndValueDrag:
    case kEndMoveDrag:
      return EndDrag();
    case kEndPaint:
      return Outcome::kSceneChanged;
    default:
      return Outcome::kNothing;
  }
}

Outcome ProjectorManagerDialog::HandleRowAction(const Listing& listing, const ManagerRow& row,
                                                const AreaAction& action) {
  switch (action.action) {
    case kFoldGroup:
      return row.IsGroup() ? ToggleGroupFolded(listing.document, row.name) : Outcome::kNothing;
    case kSelectRow:
      if (action.double_click && !row.IsGroup()) list_.BeginRename(action.value);
      return SelectRow(listing, &row, list_.ExtendsSelection());
    case kToggleActive:
    case kToggleLamp:
    case kToggleLock:
    case kToggleSolo:
      return ToggleRowSwitch(listing, row, ManagerAction{action.action});
    case kPaintFirst:
      return PaintToggleFirst(listing, row, ManagerAction{action.value2});
    case kPaintNext:
      return PaintToggleNext(listing, row, ManagerAction{action.value2}, action.value3 != 0);
    case kPickColour:
      return PickRowColour(listing, row);
    case kFocusProjector:
      return FocusRowProjector(listing, row);
    case kToggleCamera:
      return ToggleRowCamera(listing, row);
    case kResetBanking:
      return ResetRowBanking(listing, row);
    case kBeginValueDrag:
      return BeginValueDrag(listing, row);
    case kBeginMoveDrag:
      return BeginMoveDrag(listing, row);
    case kDragWidth:
    case kDragBanking:
    case kMoveDragStep:
      return HandleDragStep(listing.document, action);
    case kCommitRename:
      return CommitRename(listing, row);
    case kDropRows:
      return DropRows(listing, row, RowAtIndex(listing.rows, action.value2));
    default:
      return HandleAction(listing, action);
  }
}

Outcome ProjectorManagerDialog::HandleDragStep(host::BaseDocument& document,
                                               const AreaAction& action) {
  if (!drag_) return Outcome::kNothing;
  if (action.action == kDragWidth) return drag_->SetRowScreenWidth(document, action.value2);
  if (action.action == kDragBanking) {
    const double radians = action.value2 / 100.0 * std::numbers::pi / 180;
    return drag_->SetRowAngle(document, PROJECTOR_BANK, radians);
  }
  return drag_->MoveDragStep(document, action.value2, action.value3);
}

void ProjectorManagerDialog::Follow(Outcome outcome) {
  if (outcome == Outcome::kNothing) return;
  if (outcome == Outcome::kLocked) ShowLockedNotice();
  if (outcome == Outcome::kSceneChanged) host::EventAdd();
  if (outcome == Outcome::kDragged) host::DrawViews(host::kDrawActiveViewStill);
  Refresh();
}

Outcome ProjectorManagerDialog::OpenRowMenu(const Listing& listing, const ManagerRow& row,
                                            int index) {
  const GroupList groups = ListedGroups(&listing.document);
  const std::int32_t item = host::ShowPopupMenu(RowMenu(row, groups));
  if (item == kMenuSelectMembers) return SelectRow(listing, &row, list_.ExtendsSelection());
  if (item != kMenuRename) return ApplyGroupMenuItem(listing, row, groups, item);
  list_.BeginRename(index);
  return Outcome::kNothing;
}

Outcome ProjectorManagerDialog::CommitRename(const Listing& listing, const ManagerRow& row) {
  const std::string name = list_.EndRename();
  if (name.empty() || name == row.name) return Outcome::kListChanged;
  return row.IsGroup() ? RenameGroupInDocument(listing.document, row.name, name)
                       : RenameRowProjector(listing, row, name);
}

Outcome ProjectorManagerDialog::BeginValueDrag(const Listing& listing, const ManagerRow& row) {
  drag_.reset();
  const host::BaseObject* projector = row.Projector(listing.document);
  if (IsLocked(projector)) return Outcome::kLocked;
  if (projector != nullptr) drag_.emplace(*projector);
  return Outcome::kNothing;
}

Outcome ProjectorManagerDialog::BeginMoveDrag(const Listing& listing, const ManagerRow& row) {
  drag_.reset();
  const Outcome focused = FocusRowProjector(listing, row);
  if (focused == Outcome::kSceneChanged) {
    drag_ = ProjectorDrag::OfTarget(listing.document, *row.Projector(listing.document));
  }
  return focused;
}

Outcome ProjectorManagerDialog::EndDrag() {
  return std::exchange(drag_, std::nullopt) ? Outcome::kSceneChanged : Outcome::kNothing;
}

void ProjectorManagerDialog::ShowLockedNotice() {
  buttons_.SetStatus("Locked -- unlock the row to change it");
}

}  // namespace kavel
