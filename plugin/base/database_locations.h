// The catalogue's search locations.
#pragma once

namespace kavel {

// Gives the database service its search paths: the file next to the module, then the one built in
// the source tree. Call after the root path is set.
void RegisterDatabaseLocations();

}  // namespace kavel
