/*
 * Finds the projectors behind the rows and edits them together. ProjectorsOfRows resolves rows
 * against the document, and the Listing methods choose which rows count. Callers that respect the
 * lock filter the result with Unlocked before they pass it to EditEach, which does not look at the
 * lock itself.
 */
#include "plugin/manager/listing.h"

#include "plugin/base/undo_step.h"

namespace kavel {
namespace {

template <class Predicate>
Projectors ProjectorsOfRows(const Listing& listing, const Predicate& wanted) {
  Projectors projectors;
  for (const ManagerRow& row : listing.rows) {
    host::BaseObject* projector = row.Projector(listing.document);
    if (projector != nullptr && wanted(row)) projectors.push_back(projector);
  }
  return projectors;
}

}  // namespace

Projectors Listing::SelectedRowProjectors() const {
  return ProjectorsOfRows(*this, [](const ManagerRow& row) { return row.selected; });
}

Projectors Listing::RowProjectors(const ManagerRow& row) const {
  if (host::BaseObject* projector = row.Projector(document)) return {projector};
  // A projector row whose projector has left the document passes the first test and ends here with
  // an empty result.
  if (!row.IsGroup()) return {};
  return ProjectorsOfRows(*this,
                          [&](const ManagerRow& member) { return member.state.group == row.name; });
}

Projectors Listing::AffectedProjectors(const ManagerRow& row) const {
  return row.selected ? SelectedRowProjectors() : RowProjectors(row);
}

bool IsLocked(const host::BaseObject* projector) {
  return ProjectorManagerState::Read(projector).locked;
}

Projectors Unlocked(Projectors projectors) {
  std::erase_if(projectors, IsLocked);
  return projectors;
}

void EditEach(host::BaseDocument& document, const Projectors& projectors,
              const std::function<void(host::BaseObject*)>& edit) {
  if (projectors.empty()) return;
  UndoStep step(document);
  for (host::BaseObject* projector : projectors) {
    // Recorded before the edit, so that the undo step holds the old values.
    step.ChangeSmall(*projector);
    edit(projector);
  }
}

}  // namespace kavel
