// The popup menus of the search window. Each blocks until the user has chosen or dismissed it. Main
// thread.
#pragma once

#include "engine/search/fields.h"
#include "engine/search/result_tree.h"

namespace kavel {

// Returns null if no field was chosen.
const SearchField* ShowFieldsMenu();

// Adds the chosen level and returns whether there was one. Refuses a level too many with a message.
bool ShowGroupLevelMenu(TreeControls& controls);

enum class ColumnChange { kNone, kOne, kAll };
// Shows or hides the chosen columns.
ColumnChange ShowColumnMenu(TreeControls& controls);

}  // namespace kavel
