/*
 * Keeps the window and the scene in step in both directions. A change message sets a flag, the
 * next timer tick reads the active document into a new model, and that model fills the header, the
 * buttons and the list. The other way, an area's action reaches Command, which finds its row,
 * drops it if stale, runs the edit and lets Follow turn the outcome into a notice, a scene event
 * or a redraw. Follow refreshes after every outcome except kNothing, so the rows may be replaced
 * before Command returns.
 */
#include "plugin/manager/manager_dialog.h"

#include <algorithm>
#include <utility>

#include "host/loop/events.h"
#include "host/viewport/redraw.h"
#include "plugin/manager/action_table.h"
#include "plugin/manager/manager.h"

namespace kavel {
namespace {

constexpr int kRefreshMilliseconds = 140;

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
  // Sets a flag instead of reading the scene at once: ten changes between two ticks cost one
  // refresh.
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
  // Without a document the model stays at its defaults and is still passed on, so the areas do not
  // keep the old scene's rows.
  ManagerModel model;
  if (document != nullptr) model = ReadManagerModel(*document);
  header_.SetCount(model.count);
  const bool any_selected = std::ranges::any_of(model.rows, &ManagerRow::selected);
  buttons_.SetButtons(
      {{"Group", kGroupSelection, any_selected}, {"Ungroup", kUngroupSelection, any_selected}});
  // Must stay last, because the rows are moved away and the selection test above still needs them.
  list_.SetRows(std::move(model.rows));
}

bool ProjectorManagerDialog::Command(std::int32_t id, const host::BaseContainer& message) {
  // The range test needs the list's ID to lie between those of the header and the buttons.
  if (id < kManagerHeader || id > kManagerButtons) return GeDialog::Command(id, message);
  host::BaseDocument* document = host::GetActiveDocument();
  if (document == nullptr) return true;
  const AreaAction action = ReadAreaAction(message);
  // The press that began a gesture may have been refused, and its notice must stay.
  if (!ContinuesGesture(action.action)) buttons_.SetStatus("");
  Follow(HandleAction(id, action, *document));
  return true;
}

Outcome ProjectorManagerDialog::HandleAction(std::int32_t area, const AreaAction& action,
                                             host::BaseDocument& document) {
  // A copy, because the list may be refreshed while a menu or a chooser is open.
  const std::vector<ManagerRow> rows = list_.Rows();
  const bool in_list = area == kManagerList;
  // The action's value is a row index only when it comes from the list.
  const ManagerRow* row = in_list ? RowAtIndex(rows, action.value) : nullptr;
  if (row != nullptr && IsStale(*row, document)) return Outcome::kListChanged;

  const Listing listing = {document, rows};
  const ActionCall call = {action, listing, row, list_, drag_};
  return in_list && action.right_button ? OpenRowMenu(call) : RunManagerAction(call);
}

bool ProjectorManagerDialog::IsStale(const ManagerRow& row,
                                     const host::BaseDocument& document) const {
  return row.IsGroup() ? &document != listed_document_ : row.Projector(document) == nullptr;
}

void ProjectorManagerDialog::Follow(Outcome outcome) {
  if (outcome == Outcome::kNothing) return;
  if (outcome == Outcome::kLocked) ShowLockedNotice();
  if (outcome == Outcome::kSceneChanged) host::EventAdd();
  // A step of a drag redraws the view without a scene event. ProjectorDrag returns kSceneChanged
  // from Finish and Cancel, so the event follows once at the end.
  if (outcome == Outcome::kDragged) host::DrawViews(host::kDrawActiveViewStill);
  Refresh();
}

void ProjectorManagerDialog::ShowLockedNotice() {
  buttons_.SetStatus("Locked -- unlock the row to change it");
}

}  // namespace kavel
