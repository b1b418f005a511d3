/*
 * Tries the candidates in order and stops at the first that opens, or at the file in use. Files
 * that fail are sorted by schema version into rejected ones and a fallback path, which decides the
 * status when nothing opens.
 */
#include "engine/catalogue/database_candidates.h"

#include "engine/catalogue/storage/catalogue_file.h"

namespace kavel {

DatabaseResolution ResolveDatabaseCandidates(const std::vector<std::filesystem::path>& candidates,
                                             const std::filesystem::path& in_use) {
  DatabaseResolution resolution;
  for (const std::filesystem::path& path : candidates) {
    // With an error code, a path that cannot be examined counts as absent instead of throwing.
    std::error_code unknown;
    if (!std::filesystem::is_regular_file(path, unknown)) continue;
    const std::shared_ptr<ProjectorDatabase> database = MakeSharedProjectorDatabase(path);
    if (database->Open()) {
      resolution.path = path;
      resolution.database = database;
      break;
    }
    resolution.failures.push_back(path.string() + ": " + database->Error());
    SchemaVersion schema;
    ReadDatabaseUserVersion(path, &schema);
    if (schema.major != kReadableSchema) {
      if (resolution.rejected.empty()) resolution.rejected_major = schema.major;
      resolution.rejected.push_back(path);
    } else if (resolution.path.empty()) {
      // Only the first such file is kept, and a later candidate that opens replaces it.
      resolution.path = path;
    }
    if (path == in_use) break;
  }
  if (!resolution.path.empty()) {
    // The status can be kFound with a null database, if the path is only the fallback.
    resolution.status = DatabaseResolution::kFound;
  } else if (!resolution.rejected.empty()) {
    resolution.status = DatabaseResolution::kOnlyOtherSchemas;
  }
  return resolution;
}

bool IsDatabaseSchemaSupported(const std::filesystem::path& path) {
  SchemaVersion schema;
  return !ReadDatabaseUserVersion(path, &schema) || schema.major == kReadableSchema;
}

}  // namespace kavel
