// The file that keeps the modules' preferences from one run to the next. Main thread.
#pragma once

#include "host/values/container.h"

namespace host {

// Replaces all preferences with the file's contents. A missing or damaged file gives empty
// preferences; a damaged one is also renamed, with a console warning.
void LoadPreferences(const Filename& file);
// Returns false if the file cannot be written; an existing file is then left unchanged.
bool SavePreferences(const Filename& file);

void ForgetPreferences();

}  // namespace host
