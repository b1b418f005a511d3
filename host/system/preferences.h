// The file that keeps the modules' preferences from one run to the next. Main thread.
#pragma once

#include "host/values/container.h"

namespace host {

// Puts what the file holds in the place of all preferences. A missing file holds none; a damaged
// one neither: it is renamed, with a warning on the console.
void LoadPreferences(const Filename& file);
// False when they cannot be written; the old file is then as it was.
bool SavePreferences(const Filename& file);

void ForgetPreferences();

}  // namespace host
