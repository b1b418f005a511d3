// The message for a file that could not be written. Main thread.
#pragma once

#include <string>

#include "host/system/prompts.h"

namespace kavel {

// `what_failed` is a whole sentence; the path and the advice follow it.
inline void ShowWriteFailure(const std::string& what_failed, const host::Filename& file) {
  host::MessageDialog(what_failed + "\n\n" + file.string() +
                      "\n\nCheck that you are allowed to write in this folder and that the file is "
                      "not open elsewhere.");
}

}  // namespace kavel
