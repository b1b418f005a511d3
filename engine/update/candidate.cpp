/*
 * Puts a new catalogue file through its checks and returns normally if it passes, otherwise
 * throws. CheckDownload takes one of two paths: a plain file is judged by the release's payload
 * figures and opened through SQLite, while an enciphered one is deciphered into memory and
 * measured there. Both paths meet in ReadAllTables, which checks the schema and looks for
 * projectors. The stop token travels along the whole way, and Refuse looks at it before it blames
 * the file.
 */
#include "engine/update/candidate.h"

#include <optional>
#include <string>
#include <utility>

#include "engine/base/decipher.h"
#include "engine/catalogue/storage/catalogue_file.h"
#include "engine/catalogue/storage/catalogue_key.h"
#include "engine/catalogue/storage/catalogue_loader.h"
#include "engine/catalogue/storage/database_image.h"
#include "engine/update/crypto.h"
#include "engine/update/update_error.h"

namespace kavel {
namespace {

// The work between two polls of the stop token.
constexpr std::size_t kDigestChunkBytes = 1 << 20;
// Counted in instructions of SQLite's virtual machine, not in rows or bytes.
constexpr int kSqliteInstructions = 1000;

// A step that was interrupted fails too, but that says nothing about the file.
[[noreturn]] void Refuse(const std::string& reason, const std::stop_token& stop) {
  ThrowIfStopped(stop);
  throw UnusableDownloadError(reason);
}

// Not ProjectorDatabase::Open, which cannot be stopped. It would also decipher the file again, and
// evict the installed catalogue from the image cache.
void ReadAllTables(DatabaseHandle database, std::stop_token stop) {
  if (!database) Refuse("unable to open database file", stop);
  const auto interrupts = [](void* token) -> int {
    return static_cast<std::stop_token*>(token)->stop_requested();
  };
  // A nonzero result of the handler makes SQLite interrupt the running statement. The handler gets
  // the address of this function's own copy of the token, which lives as long as the reading
  // below.
  sqlite3_progress_handler(database.get(), kSqliteInstructions, interrupts, &stop);
  try {
    const SchemaVersion schema = BeginCatalogueRead(database.get());
    if (schema.major > kReadableSchema) throw NewerFormatError();
    if (schema.major < kReadableSchema) {
      Refuse("unsupported catalogue schema " + FormatSchemaVersion(schema), stop);
    }
    if (ReadCatalogueTables(database.get()).Projectors.empty()) {
      Refuse("it has no projectors", stop);
    }
  } catch (const CatalogueReadError& error) {
    Refuse(error.what(), stop);
  }
}

std::string DigestOf(std::string_view bytes, const std::stop_token& stop) {
  RunningDigest digest;
  // substr cuts the last piece to what is left: 2.5 MiB are hashed as 1, 1 and 0.5 MiB, with a
  // poll before each.
  for (std::size_t done = 0; done < bytes.size(); done += kDigestChunkBytes) {
    ThrowIfStopped(stop);
    digest.Add(bytes.substr(done, kDigestChunkBytes));
  }
  return digest.Finish();
}

void RequireContents(const DatabaseManifest& manifest, std::uint64_t bytes,
                     const std::string& sha256) {
  if (bytes != manifest.size_bytes) throw UnusableDownloadError("database size mismatch");
  if (sha256 != manifest.sha256) throw UnusableDownloadError("database hash mismatch");
}

// The deciphered form stays in memory: an enciphered catalogue never reaches the disk in the clear.
void CheckEnciphered(const std::filesystem::path& file, const DatabaseManifest& manifest,
                     const std::stop_token& stop) {
  const std::optional<CipherKey> key = ConfiguredCatalogueKey();
  if (!key) Refuse("no catalogue key is configured", stop);
  std::string plain;
  std::string error;
  if (!DecryptFileToMemory(file, *key, &plain, &error, stop)) Refuse(error, stop);
  // The manifest of an enciphered release describes the deciphered bytes. The comparison has to
  // precede the move below, which takes them out of plain.
  RequireContents(manifest, plain.size(), DigestOf(plain, stop));

  const DatabaseImage image = ImageOfDecrypted(std::move(plain), stop);
  if (image.bytes == nullptr) Refuse(image.error, stop);
  ReadAllTables(ConnectToImage(image.bytes), stop);
}

}  // namespace

void LoadOnTrial(const std::filesystem::path& file, const std::stop_token& stop) {
  if (!HasSQLiteHeader(file)) Refuse("it is not an SQLite file", stop);
  ReadAllTables(OpenDatabaseHandle(file), stop);
}

void CheckDownload(const std::filesystem::path& file, const Release& release,
                   const std::stop_token& stop) {
  if (release.manifest.encrypted) return CheckEnciphered(file, release.manifest, stop);
  // The payload's figures stand in for those of the file, which is not hashed a second time here.
  RequireContents(release.manifest, release.payload.bytes, release.payload.hash);
  LoadOnTrial(file, stop);
}

}  // namespace kavel
