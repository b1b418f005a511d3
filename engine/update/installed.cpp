/*
 * Locates the files of a database folder, examines what is installed there and judges a release
 * against it. InspectInstalled gathers the facts once, at the cost of a full digest. IsUpdate and
 * DeltaApplies then decide from that result without touching the disk, so it has to be taken again
 * after the files change.
 */
#include "engine/update/installed.h"

#include "engine/catalogue/storage/catalogue_file.h"
#include "engine/update/update_error.h"

namespace kavel {

std::filesystem::path DatabaseFiles::Folder() const {
  return database.has_parent_path() ? database.parent_path() : ".";
}

DatabaseFiles DatabaseFilePaths(const std::filesystem::path& folder) {
  const std::filesystem::path database = folder / "projectors.db.enc";
  return {database, ManifestPathFor(database)};
}

bool DatabaseFileExists(const DatabaseFiles& files) {
  std::error_code unknown;
  return std::filesystem::exists(files.database, unknown);
}

InstalledCatalogue InspectInstalled(const DatabaseFiles& files, const std::stop_token& stop) {
  InstalledCatalogue installed;
  installed.intact = ReadProjectorsManifest(files.manifest, installed.manifest) &&
                     VerifyDatabaseFile(files.manifest, files.database, nullptr, stop);
  // A stop has to throw here, or a verification that was cut short would pass for a damaged file.
  ThrowIfStopped(stop);
  installed.plain = HasSQLiteHeader(files.database);
  if (DatabaseManifest release; ReadProjectorsManifest(files.ReleasePath(), release)) {
    installed.release = release;
  }
  return installed;
}

bool IsUpdate(const Release& release, const InstalledCatalogue& installed) {
  if (!installed.intact) return true;
  const std::weak_ordering order =
      CompareVersions(release.manifest.version, installed.manifest.version);
  // Installed 1.10 against a release 1.9 gives less, hence no update, whatever the payloads are.
  if (std::is_neq(order)) return std::is_gt(order);
  // A file that a delta changed has the rows of its release, but not the same bytes.
  return release.payload.hash !=
         (installed.release ? installed.release->payload_hash : installed.manifest.sha256);
}

bool DeltaApplies(const Release& release, const InstalledCatalogue& installed) {
  if (!release.delta || !installed.release) return false;
  const std::string& version = installed.manifest.version;
  // The stored release must carry the manifest's version too: a crash before the last rename of an
  // installation can leave an older release file beside the new catalogue.
  return installed.intact && installed.plain && !release.manifest.encrypted &&
         installed.release->payload_hash == release.delta->from &&
         std::is_eq(CompareVersions(installed.release->version, version)) &&
         std::is_gt(CompareVersions(release.manifest.version, version));
}

}  // namespace kavel
