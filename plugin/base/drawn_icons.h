// Fallback icons that the module draws itself when an icon file is missing. Main thread.
#pragma once

#include "plugin/base/icons.h"

namespace kavel {

// Returns a 32 x 32 bitmap with alpha, or null if the icon has no drawing or allocation fails.
std::unique_ptr<host::BaseBitmap> DrawCommandIcon(CommandIcon icon);

}  // namespace kavel
