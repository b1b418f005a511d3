// The types of node that the host brings itself, with the parameters that a new one has.
#pragma once

#include <vector>

#include "host/plugins/registry.h"

namespace host {

std::vector<NodeClass> HostTypes();

}  // namespace host
