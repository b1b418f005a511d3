// Makes the sample catalogue's file from its text.
#pragma once

#include <filesystem>

namespace kavel {

// Reads `source`/catalogue and `source`/textures, and writes `database` with its manifest beside
// it. Throws std::runtime_error with the place of the text that is wrong; then an earlier file
// stays.
void BuildSampleCatalogue(const std::filesystem::path& source,
                          const std::filesystem::path& database);

}  // namespace kavel
