// Chooses the catalogue file among several candidate paths. Thread-safe.
#pragma once

#include <cstdint>
#include <filesystem>
#include <vector>

namespace kavel {

struct DatabaseResolution {
  enum Status : std::int32_t { kFound = 0, kNothingExists = 1, kOnlyOtherSchemas = 2 };

  Status status = kNothingExists;
  std::filesystem::path path;                   // empty if none was found
  std::vector<std::filesystem::path> rejected;  // files with an unsupported schema
  std::int32_t rejected_major = 0;              // major version of the first rejected file
};

// Picks the first file that exists and is not known to have an unsupported schema.
DatabaseResolution ResolveDatabaseCandidates(const std::vector<std::filesystem::path>& candidates);

// Returns false only for a plain file of another major version. Encrypted files are not checked.
bool IsDatabaseSchemaSupported(const std::filesystem::path& path);

}  // namespace kavel
