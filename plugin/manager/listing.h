// What the manager's edits work on, and what they leave for the dialog to do. Main thread.
#pragma once

#include <functional>
#include <span>
#include <vector>

#include "plugin/manager/rows.h"

namespace kavel {

enum class Outcome {
  kNothing,
  kLocked,        // refused; the user is told why
  kListChanged,   // only the rows need a refresh
  kSceneChanged,  // the host needs a change event too
  kDragged,       // the view must follow at once, because the drag blocks the host's events
};

using Projectors = std::vector<host::BaseObject*>;

// A document with the rows that the user sees of it. Projectors that have left the document since
// the rows were read are in no result.
struct Listing {
  host::BaseDocument& document;
  std::span<const ManagerRow> rows;

  Projectors SelectedRowProjectors() const;
  // The row's projector, or those listed under a group: none while it is folded.
  Projectors RowProjectors(const ManagerRow& row) const;
  // The same, but a selected row stands for the whole selection.
  Projectors AffectedProjectors(const ManagerRow& row) const;
};

bool IsLocked(const host::BaseObject* projector);
Projectors Unlocked(Projectors projectors);

// Changes the projectors' parameters in one undo step. Makes no step for an empty list.
void EditEach(host::BaseDocument& document, const Projectors& projectors,
              const std::function<void(host::BaseObject*)>& edit);

}  // namespace kavel
