// The state that other results depend on: the open catalogue, its contents, and what the update
// server says about it. Main thread.
#pragma once

#include <string>

#include "engine/base/json.h"
#include "engine/catalogue/projector_database.h"

namespace kavel {

// Asks the server for its manifest, and changes nothing.
Json BuildEnvReport();

// The projector object's catalogue queries by name: "ProjectorCycle" and "FrameOf".
Json GeneratorHookL10(const std::string& name, const Json& input,
                      const ProjectorDatabase& database);

}  // namespace kavel
