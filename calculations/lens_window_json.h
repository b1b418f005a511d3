// Lens throw windows as JSON. Any thread.
#pragma once

#include <vector>

#include "engine/base/json.h"
#include "engine/optics/lens_windows.h"

namespace kavel {

Json LensThrowWindowToJson(const LensThrowWindow& window);

// A member that is missing is 0 or false. One of another kind, or a value that is no object, fails
// with the text of the JSON library.
LensThrowWindow LensWindowFromJson(const Json& value);

// Null is an empty list.
std::vector<LensThrowWindow> LensWindowsFromJson(const Json& value);

}  // namespace kavel
