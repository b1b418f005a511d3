// Chooses the catalogue file among several candidate paths. Thread-safe.
#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>
#include <vector>

#include "engine/catalogue/projector_database.h"

namespace kavel {

struct DatabaseResolution {
  enum Status : std::int32_t { kFound = 0, kNothingExists = 1, kOnlyOtherSchemas = 2 };

  Status status = kNothingExists;
  std::filesystem::path path;                         // empty if none was found
  std::vector<std::filesystem::path> rejected;        // files with an unsupported schema
  std::int32_t rejected_major = 0;                    // major version of the first rejected file
  std::shared_ptr<const ProjectorDatabase> database;  // null if no file could be opened
  std::vector<std::string> failures;  // the files that could not, each with the reason
};

// Opens the first usable file. Without any, picks the first that is not known to have an
// unsupported schema. Looks no further than `in_use`, even if that file is damaged.
DatabaseResolution ResolveDatabaseCandidates(const std::vector<std::filesystem::path>& candidates,
                                             const std::filesystem::path& in_use = {});

// Returns false only for a plain file of another major version. Encrypted files are not checked.
bool IsDatabaseSchemaSupported(const std::filesystem::path& path);

}  // namespace kavel
