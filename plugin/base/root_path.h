// Where the module lies. Set once while it starts, before it has any thread of its own.
#pragma once

#include <string>

namespace kavel {

// Empty while it is not known.
const std::string& GetPluginRootPath();
void SetPluginRootPath(std::string path);

}  // namespace kavel
