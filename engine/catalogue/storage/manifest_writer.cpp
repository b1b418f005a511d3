#include "engine/catalogue/storage/manifest_writer.h"

#include "engine/base/fail.h"
#include "engine/base/file_stamp.h"
#include "engine/base/save_file.h"
#include "engine/base/sha256.h"
#include "engine/catalogue/storage/catalogue_file.h"

namespace kavel {

bool WriteDatabaseManifest(const std::filesystem::path& database,
                           const std::filesystem::path& manifest, const std::string& version,
                           bool encrypted, std::string* error, const std::stop_token& stop) {
  if (version.find_first_of("\r\n") != std::string::npos) {
    return Fail(error, "version must be a single line");
  }
  std::error_code status;
  if (!std::filesystem::exists(database, status)) {
    return Fail(error, "database file does not exist");
  }
  const FileStamp stamp = StampOfFile(database);
  if (stamp == FileStamp()) return Fail(error, "unable to read database file size");
  const std::string digest = Sha256FileHex(database, stop);
  SchemaVersion schema;
  ReadDatabaseUserVersion(database, &schema);
  // If the file changed while it was hashed, the size and digest are stale.
  if (digest.empty() || StampOfFile(database) != stamp) {
    return Fail(error, "unable to compute database sha256");
  }

  const std::string text =
      "version=" + version + "\nsha256=" + digest + "\nsize_bytes=" + std::to_string(stamp.size) +
      "\nencrypted=" + (encrypted ? "1" : "0") + "\nschema=" + FormatSchemaVersion(schema) + "\n";
  return SaveFile(manifest, text) || Fail(error, "unable to create manifest file");
}

bool WriteUnencryptedManifest(const std::filesystem::path& database,
                              const std::filesystem::path& manifest, const std::string& version,
                              std::string* error, const std::stop_token& stop) {
  std::error_code none;
  const std::uintmax_t log_size = std::filesystem::file_size(database.string() + "-wal", none);
  if (!none && log_size > 0) return Fail(error, "database has changes in its write-ahead log");
  return WriteDatabaseManifest(database, manifest, version, false, error, stop);
}

}  // namespace kavel
