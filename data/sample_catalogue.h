// Builds the sample catalogue file from its source text.
#pragma once

#include <filesystem>

namespace kavel {

// Reads `source`/catalogue and `source`/textures, and writes `database` with its manifest beside
// it. On error, throws std::runtime_error with the source location and leaves any existing file
// unchanged.
void BuildSampleCatalogue(const std::filesystem::path& source,
                          const std::filesystem::path& database);

}  // namespace kavel
