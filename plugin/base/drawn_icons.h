// Simple icons that the module draws itself when a file is missing. Main thread.
#pragma once

#include "plugin/base/icons.h"

namespace kavel {

// 32 x 32 with alpha. Null for an icon that has no drawing, or when the host makes no bitmap.
std::unique_ptr<host::BaseBitmap> DrawCommandIcon(CommandIcon icon);

}  // namespace kavel
