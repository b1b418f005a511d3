// The types of node that the host brings itself: the parameters that a new one has, and what its
// generators build.
#pragma once

#include <vector>

#include "host/plugins/registry.h"

namespace host {

std::vector<NodeClass> HostTypes();

// The mesh of a cube, the only one of them that builds. Null when it cannot be made.
Owned<BaseObject> BuildHostObject(const BaseObject& object);

}  // namespace host
