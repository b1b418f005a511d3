// The deployment file: what an administrator sets for everybody who uses a machine.
// Safe on any thread.
#pragma once

#include <filesystem>

#include "engine/base/json.h"

namespace kavel {

// The file that KAVEL_CONFIG names, else the one at its usual place. It need not exist.
std::filesystem::path DeploymentFilePath();

// The file's object; an empty one when there is no such file or it holds something else.
Json ReadDeploymentFile();

}  // namespace kavel
