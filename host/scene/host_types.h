// The built-in node types: their default parameters and their generated geometry.
#pragma once

#include <vector>

#include "host/plugins/registry.h"

namespace host {

std::vector<NodeClass> HostTypes();

// Builds the mesh of a cube, the only built-in generator. Returns null on failure.
Owned<BaseObject> BuildHostObject(const BaseObject& object);

}  // namespace host
