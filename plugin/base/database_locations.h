// Where the catalogue is looked for.
#pragma once

namespace kavel {

// Hands the database service the file beside the module, then the one that a build of the source
// tree makes. After the root path is set.
void RegisterDatabaseLocations();

}  // namespace kavel
