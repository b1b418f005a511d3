// Test card settings from a case's JSON. Failures are exceptions. Main thread.
#pragma once

#include <cstdint>

#include "engine/base/json.h"
#include "host/scene/material.h"

namespace kavel {

// As JsonInteger, but true and false count as 1 and 0.
std::int32_t JsonIntegerOrFlag(const Json& value);

// A Test Pattern shader with `settings` applied over its defaults.
host::Owned<host::BaseShader> MakeTestCardShader(const Json& settings);

// `settings` is an object or null. An image is described by its size; the picture is generated and
// saved in the scratch folder. Throws at the first bad setting, leaving the earlier ones written.
void ApplyCardSettingsJson(host::BaseContainer& data, const Json& settings);

}  // namespace kavel
