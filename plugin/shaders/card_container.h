// Test card settings in a shader's container. Any thread.
#pragma once

#include "engine/card/card_settings.h"
#include "host/values/container.h"

namespace kavel {

TestCardSettings LoadTestCardSettings(const host::BaseContainer& data);

// Writes every field. The image files are not part of the settings and stay as they are.
void StoreTestCardSettings(const TestCardSettings& settings, host::BaseContainer& data);

}  // namespace kavel
