// Scene files that calculations look into. Main thread.
#pragma once

#include <string>

#include "host/scene/document.h"

namespace kavel {

// Loads a document without opening it in the host, and evaluates it until its projectors are
// built. Throws if the file cannot be read.
host::Owned<host::BaseDocument> LoadEvaluatedScene(const std::string& path);

}  // namespace kavel
