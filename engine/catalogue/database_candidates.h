// Which of several places the catalogue is taken from. Safe on any thread.
#pragma once

#include <cstdint>
#include <filesystem>
#include <vector>

namespace kavel {

struct DatabaseResolution {
  enum Status : std::int32_t { kFound = 0, kNothingExists = 1, kOnlyOtherSchemas = 2 };

  Status status = kNothingExists;
  std::filesystem::path path;                   // empty unless one was found
  std::vector<std::filesystem::path> rejected;  // files of a schema that cannot be read
  std::int32_t rejected_major = 0;              // the first one's
};

// The first of the files that exists and is not known to have a schema that cannot be read.
DatabaseResolution ResolveDatabaseCandidates(const std::vector<std::filesystem::path>& candidates);

// False only for a plain catalogue file of another major version: an enciphered one does not tell.
bool IsDatabaseSchemaSupported(const std::filesystem::path& path);

}  // namespace kavel
