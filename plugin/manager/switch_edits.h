// The four toggle columns and the master switch. The active and lamp switches leave locked
// projectors alone, and do not ask them for the new state. Each function makes at most one undo
// step. Main thread.
#pragma once

#include "plugin/manager/listing.h"

namespace kavel {

// Switches every projector off, or all back on when none of them is lit.
Outcome ToggleCutAll(host::BaseDocument& document);

// `toggle` is the action of a toggle column. Lock and solo do nothing on a group row.
Outcome ToggleRowSwitch(const Listing& listing, const ManagerRow& row, ManagerAction toggle);

// The same at the start of a drag across a column. Its undo step holds every projector, so it also
// takes back all that PaintToggleNext does, which records nothing.
Outcome PaintToggleFirst(const Listing& listing, const ManagerRow& row, ManagerAction toggle);
Outcome PaintToggleNext(const Listing& listing, const ManagerRow& row, ManagerAction toggle,
                        bool value);

}  // namespace kavel
