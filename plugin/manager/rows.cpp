/*
 * Turns the projectors of a document into the flat list of rows that the manager shows.
 * ReadManagerModel makes one row per projector, sorts them into buckets by group name, and then
 * lays the buckets out in the order of the group list, each under a group row that sums up its
 * members. Rows are compared by value and hold a link instead of a pointer, so an earlier row can
 * be looked up in a newer list with FindRow.
 */
#include "plugin/manager/rows.h"

#include <algorithm>
#include <iterator>
#include <unordered_map>
#include <utility>

#include "host/viewport/view.h"
#include "plugin/base/projector_links.h"
#include "plugin/manager/columns.h"
#include "plugin/manager/stored_groups.h"

namespace kavel {
namespace {

const host::BaseObject* CameraProjector(const host::BaseDocument& document,
                                        std::span<host::BaseObject* const> projectors) {
  const host::BaseDraw* view = document.GetActiveBaseDraw();
  const host::BaseObject* camera = view == nullptr ? nullptr : view->GetSceneCamera(&document);
  // The search below compares pointers, so a null camera has to leave here, or it would equal a
  // null result of FindProjectorCamera.
  if (camera == nullptr) return nullptr;
  const auto found = std::ranges::find_if(projectors, [&](const host::BaseObject* projector) {
    // The view may look through the projector object itself or through the camera found in its
    // cache.
    return camera == projector || camera == FindProjectorCamera(projector->GetCache());
  });
  return found == projectors.end() ? nullptr : *found;
}

std::string Details(const std::string& name, const ProjectorLabels& labels) {
  std::string details;
  for (const std::string& label : {labels.model, labels.lens}) {
    // A label that the name already contains is left out, so a projector named after its model
    // shows just the lens. An empty label is found in every name and adds nothing.
    if (name.find(label) == std::string::npos) details += " – " + label;
  }
  return details;
}

ManagerRow MakeProjectorRow(const host::BaseObject& projector, bool is_camera) {
  const std::string name = projector.GetName().Utf8();
  return {.name = name,
          .object = host::BaseLink(&projector),
          .details = Details(name, ProjectorListLabels(&projector)),
          .state = ProjectorManagerState::Read(&projector),
          .display_colour = Get(projector.Data(), PROJECTOR_BODY_COLOUR),
          .selected = projector.GetBit(host::BIT_ACTIVE),
          .is_camera = is_camera};
}

void AppendGroupRows(std::vector<ManagerRow>& rows, const ManagerGroup& group,
                     std::vector<ManagerRow> members) {
  std::vector<ProjectorManagerState> states;
  states.reserve(members.size());
  for (const ManagerRow& member : members) states.push_back(member.state);
  rows.push_back({.kind = RowKind::kGroup,
                  .name = group.name,
                  .member_count = static_cast<int>(members.size()),
                  .folded = group.collapsed,
                  .switches = GroupTriStates(states)});
  // The switches shown above count all members, so the locked ones may go only after that. If
  // every member is locked, the list is empty and both unlocked switches are kNone.
  std::erase_if(states, [](const ProjectorManagerState& state) { return state.locked; });
  rows.back().unlocked_switches = GroupTriStates(states);
  // A folded group still has its row, with the full member count and switches. The check for no
  // members also protects the back() below.
  if (group.collapsed || members.empty()) return;
  members.back().last_in_group = true;
  std::ranges::move(members, std::back_inserter(rows));
}

}  // namespace

host::BaseObject* ManagerRow::Projector(const host::BaseDocument& document) const {
  return static_cast<host::BaseObject*>(object.GetLink(&document, kProjectorObject));
}

std::optional<bool> ManagerRow::Switch(ManagerAction toggle) const {
  const ColumnSwitch* column = FindSwitch(toggle);
  // A group row has a switch only in columns that name a field of GroupSwitches.
  if (column == nullptr || (IsGroup() && column->group == nullptr)) return std::nullopt;
  // A mixed group reads as off. Locked members have no say: with one locked member off and the
  // others on, the result is true.
  return IsGroup() ? unlocked_switches.*column->group == TriState::kAll : state.*column->state;
}

ManagerModel ReadManagerModel(const host::BaseDocument& document) {
  const std::vector<host::BaseObject*> projectors = CollectSceneProjectors(&document);
  const host::BaseObject* camera = CameraProjector(document, projectors);

  std::vector<ProjectorManagerState> states;
  std::unordered_map<std::string, std::vector<ManagerRow>> members;  // by group
  for (const host::BaseObject* projector : projectors) {
    ManagerRow row = MakeProjectorRow(*projector, projector == camera);
    states.push_back(row.state);
    // The key comes from the copy in states, because the row itself is moved away in this
    // statement.
    members[states.back().group].push_back(std::move(row));
  }

  const GroupList groups = ListedGroups(&document);
  ManagerModel model = {.count = CountManager(states)};
  model.rows.reserve(groups.size() + projectors.size());
  for (const ManagerGroup& group : groups) {
    // Moving empties the bucket, so a name listed twice would show its members under the first row
    // only; ListedGroups leaves out repeats. A group without members gets a new empty bucket.
    AppendGroupRows(model.rows, group, std::move(members[group.name]));
  }
  std::ranges::move(members[""], std::back_inserter(model.rows));
  return model;
}

std::optional<int> FindRow(std::span<const ManagerRow> rows, const ManagerRow& earlier) {
  const auto found = std::ranges::find_if(rows, [&](const ManagerRow& row) {
    // A group has no object to compare, so its name identifies it, and a renamed group is not
    // found again. A projector is matched by its link and survives a rename.
    return row.kind == earlier.kind &&
           (row.IsGroup() ? row.name == earlier.name : row.object == earlier.object);
  });
  if (found == rows.end()) return std::nullopt;
  return static_cast<int>(found - rows.begin());
}

const ManagerRow* RowAtIndex(std::span<const ManagerRow> rows, int index) {
  return index >= 0 && index < std::ssize(rows) ? &rows[index] : nullptr;
}

}  // namespace kavel
