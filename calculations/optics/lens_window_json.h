// Calculation modes and lens throw windows as JSON. Any thread.
#pragma once

#include <vector>

#include "engine/base/json.h"
#include "engine/optics/calc_mode.h"
#include "engine/optics/lens_windows.h"

namespace kavel {

// "SW", "L", "Pixel" or "Lux". Throws for any other value.
CalcMode ParseCalcMode(const Json& value);

Json LensThrowWindowToJson(const LensThrowWindow& window);

// A missing member reads as 0 or false. A wrongly typed member, or a value that is not an object,
// throws the JSON library's error.
LensThrowWindow LensWindowFromJson(const Json& value);

// Null reads as an empty list.
std::vector<LensThrowWindow> LensWindowsFromJson(const Json& value);

}  // namespace kavel
