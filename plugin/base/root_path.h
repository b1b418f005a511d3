// The module's folder. Set once at start-up, before the module starts any thread.
#pragma once

#include <filesystem>
#include <string>

namespace kavel {

// Empty until it is set.
const std::string& GetPluginRootPath();
void SetPluginRootPath(std::string path);

// Beside the module, or else where the build put it.
std::filesystem::path FontFolder();

}  // namespace kavel
