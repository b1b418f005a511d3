// The projector's part of level L11: its gobo and the small bitmaps that it draws with. Main
// thread.
#pragma once

#include <string>

#include "engine/base/json.h"

namespace kavel {

Json GeneratorHookL11(const std::string& name, const Json& input);

}  // namespace kavel
