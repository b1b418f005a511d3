// The module's folder. Set once at start-up, before the module starts any thread.
#pragma once

#include <string>

namespace kavel {

// Empty until it is set.
const std::string& GetPluginRootPath();
void SetPluginRootPath(std::string path);

}  // namespace kavel
