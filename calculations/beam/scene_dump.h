// What the projectors of a scene file draw, and how much light they put where. Host axes,
// centimetres. Main thread.
#pragma once

#include <string>

#include "engine/base/json.h"

namespace kavel {

// Only projectors at the top level are dumped. Throws if the file cannot be read.
Json SceneProbeDump(const std::string& path);

}  // namespace kavel
