// The catalogue's search locations. Main thread at start-up; DatabaseFolder on any thread.
#pragma once

#include <filesystem>

namespace kavel {

// The folder next to the module that holds its catalogue. The root path must be set.
std::filesystem::path DatabaseFolder();

// Gives the database service its search paths: the file next to the module, then the one built in
// the source tree. Call after the root path is set.
void RegisterDatabaseLocations();

}  // namespace kavel
