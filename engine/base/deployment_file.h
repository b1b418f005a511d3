// The deployment file: machine-wide settings made by an administrator. Thread-safe.
#pragma once

#include <filesystem>
#include <string>

#include "engine/base/json.h"

namespace kavel {

// Returns the path in KAVEL_CONFIG, or the default location. The file need not exist.
std::filesystem::path DeploymentFilePath();

// Returns the file's JSON object, or an empty object if there is none. If the file exists but is
// unreadable or malformed, the reason is put into `error`; it never quotes the file's contents.
Json ReadDeploymentFile(std::string* error = nullptr);

}  // namespace kavel
