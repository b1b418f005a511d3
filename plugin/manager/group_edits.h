// Making, filling, renaming and removing groups. A change of membership is one undo step and
// ignores the lock; the stored list is not part of undo. Main thread.
#pragma once

#include <string>

#include "plugin/manager/listing.h"

namespace kavel {

// Asks for a name and puts the selected rows into that group, which may exist already.
Outcome GroupSelection(const Listing& listing);
Outcome UngroupSelection(const Listing& listing);
// An empty name takes the projectors out of their groups. Groups left empty are removed.
Outcome MoveToGroup(host::BaseDocument& document, const Projectors& projectors,
                    const std::string& name);
// Moves the affected projectors to the group of `target`; null stands for no group.
Outcome DropRows(const Listing& listing, const ManagerRow& row, const ManagerRow* target);

Outcome ToggleGroupFolded(host::BaseDocument& document, const std::string& name);
Outcome MoveGroupInDocument(host::BaseDocument& document, const std::string& name, int delta);
// Its members stay in the scene.
Outcome DeleteGroupInDocument(host::BaseDocument& document, const std::string& name);
// The name of another group merges the two.
Outcome RenameGroupInDocument(host::BaseDocument& document, const std::string& old_name,
                              const std::string& new_name);

}  // namespace kavel
