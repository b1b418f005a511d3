// The deployment file: machine-wide settings made by an administrator. Thread-safe.
#pragma once

#include <filesystem>

#include "engine/base/json.h"

namespace kavel {

// Returns the path in KAVEL_CONFIG, or the default location. The file need not exist.
std::filesystem::path DeploymentFilePath();

// Returns the file's JSON object, or an empty object if the file is missing or holds anything else.
Json ReadDeploymentFile();

}  // namespace kavel
