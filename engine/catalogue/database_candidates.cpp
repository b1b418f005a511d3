#include "engine/catalogue/database_candidates.h"

#include "engine/catalogue/storage/catalogue_file.h"

namespace kavel {

DatabaseResolution ResolveDatabaseCandidates(const std::vector<std::filesystem::path>& candidates) {
  DatabaseResolution resolution;
  for (const std::filesystem::path& path : candidates) {
    std::error_code unknown;
    if (!std::filesystem::is_regular_file(path, unknown)) continue;
    SchemaVersion schema;
    ReadDatabaseUserVersion(path, &schema);
    if (schema.major == kReadableSchema) {
      resolution.status = DatabaseResolution::kFound;
      resolution.path = path;
      break;
    }
    resolution.status = DatabaseResolution::kOnlyOtherSchemas;
    if (resolution.rejected.empty()) resolution.rejected_major = schema.major;
    resolution.rejected.push_back(path);
  }
  return resolution;
}

bool IsDatabaseSchemaSupported(const std::filesystem::path& path) {
  SchemaVersion schema;
  return !ReadDatabaseUserVersion(path, &schema) || schema.major == kReadableSchema;
}

}  // namespace kavel
