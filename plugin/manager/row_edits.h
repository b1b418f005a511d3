// What a click does to the projector of a row. Except for SelectRow, all ignore group rows. Main
// thread.
#pragma once

#include <string>

#include "plugin/manager/listing.h"

namespace kavel {

// These two record no undo and ignore the lock. A group row selects its members; null deselects
// everything.
Outcome SelectRow(const Listing& listing, const ManagerRow* row, bool extend);
// Looks through the projector in the active view, or returns to the editor camera.
Outcome ToggleRowCamera(const Listing& listing, const ManagerRow& row);

// Selects the projector and puts its origin on its target.
Outcome FocusRowProjector(const Listing& listing, const ManagerRow& row);
// Asks for the body colour of the affected projectors.
Outcome PickRowColour(const Listing& listing, const ManagerRow& row);
Outcome ResetRowBanking(const Listing& listing, const ManagerRow& row);
// Ignores the lock.
Outcome RenameRowProjector(const Listing& listing, const ManagerRow& row, const std::string& name);

}  // namespace kavel
