// The Projector Manager's calculations, and the scratch objects and documents that they run on.
// Main thread.
#pragma once

#include <string>

#include "engine/base/json.h"

namespace kavel {

// The tallies and the operations on a group list.
Json ManagerHookL16(const std::string& name, const Json& input);

// Returns the muted flags that follow from a list of solo flags.
Json ReconcileSoloOnNulls(const Json& solo);
// The name that a new group would get in a document that has the groups `taken`.
std::string UniqueGroupNameInScratchDocument(const Json& taken, const std::string& wanted);

}  // namespace kavel
