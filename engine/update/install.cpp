#include "engine/update/install.h"

#include <sys/file.h>
#include <sys/stat.h>

#include <cerrno>
#include <string>
#include <system_error>
#include <utility>

#include "engine/base/decipher.h"
#include "engine/base/save_file.h"
#include "engine/catalogue/projector_database.h"
#include "engine/catalogue/storage/catalogue_file.h"
#include "engine/catalogue/storage/catalogue_key.h"
#include "engine/catalogue/storage/manifest_writer.h"
#include "engine/update/crypto.h"
#include "engine/update/update_error.h"

namespace kavel {
namespace {

namespace fs = std::filesystem;

// A fixed name is safe under the lock, and lets the next update remove what a crash left behind.
constexpr char kPrivateFolder[] = "projectors.update";
constexpr char kLockFile[] = "projectors.lock";

void Check(const std::error_code& error, const fs::path& path) {
  if (error) throw UpdateError(path.string() + " could not be written: " + error.message() + ".");
}

// For the result of a call that sets errno.
void Check(bool done, const fs::path& path) {
  if (!done) Check(std::error_code(errno, std::generic_category()), path);
}

fs::path LockPathIn(const fs::path& folder) {
  std::error_code error;
  fs::create_directories(folder, error);
  Check(error, folder);
  return folder / kLockFile;
}

void Rename(const fs::path& from, const fs::path& to) {
  Check(rename(from.c_str(), to.c_str()) == 0, to);
}

UpdateError Unusable(const std::string& reason) {
  return UpdateError("The downloaded database cannot be used: " + reason + ".");
}

struct Contents {
  std::uint64_t bytes = 0;
  std::string sha256;
};

// The deciphered form stays in memory: an enciphered catalogue never reaches the disk in the clear.
Contents DecipheredContents(const fs::path& file) {
  const std::optional<CipherKey> key = ConfiguredCatalogueKey();
  if (!key) throw Unusable("no catalogue key is configured");
  std::string plain;
  std::string error;
  if (!DecryptFileToMemory(file, *key, &plain, &error)) throw Unusable(error);
  RunningDigest digest;
  digest.Add(plain);
  return {plain.size(), digest.Finish()};
}

void LoadOnTrial(const fs::path& file) {
  ProjectorDatabase trial(file);
  if (trial.Open()) return;
  if (trial.SchemaVersion().major > kReadableSchema) throw NewerFormatError();
  throw Unusable(trial.Error());
}

}  // namespace

Installer::Installer(const DatabaseFiles& files, std::stop_token stop)
    : installed_(files),
      candidate_(DatabaseFilePaths(files.Folder() / kPrivateFolder)),
      stop_(std::move(stop)),
      // Read access is enough to lock, also when another user created the file.
      lock_(LockPathIn(files.Folder()), O_RDONLY | O_CREAT) {
  Check(lock_.IsOpen(), installed_.Folder());
  if (flock(lock_.Number(), LOCK_EX | LOCK_NB) == 0) return;
  if (errno == EWOULDBLOCK) throw AlreadyRunningError();
  Check(false, installed_.Folder());
}

Installer::~Installer() {
  std::error_code ignored;
  fs::remove_all(candidate_.Folder(), ignored);
}

const fs::path& Installer::NewCandidate() {
  const fs::path folder = candidate_.Folder();
  std::error_code error;
  fs::remove_all(folder, error);
  Check(error, folder);
  Check(mkdir(folder.c_str(), S_IRWXU) == 0, folder);
  return candidate_.database;
}

const fs::path& Installer::CopyInstalledToCandidate() {
  const fs::path& copy = NewCandidate();
  std::error_code error;
  fs::copy_file(installed_.database, copy, error);
  if (!error) fs::permissions(copy, fs::perms::owner_write, fs::perm_options::add, error);
  Check(error, copy);
  return copy;
}

void Installer::VerifyContents(const Release& release) const {
  const DatabaseManifest& manifest = release.manifest;
  const Contents contents = manifest.encrypted
                                ? DecipheredContents(candidate_.database)
                                : Contents{release.payload.bytes, release.payload.hash};
  if (contents.bytes != manifest.size_bytes) throw Unusable("database size mismatch");
  if (contents.sha256 != manifest.sha256) throw Unusable("database hash mismatch");
  if (!manifest.encrypted && !HasSQLiteHeader(candidate_.database)) {
    throw Unusable("it is not an SQLite file");
  }
}

void Installer::Prepare(const Release& release) const {
  ThrowIfStopped(stop_);
  LoadOnTrial(candidate_.database);

  const std::string& version = release.manifest.version;
  std::string error;
  const bool described = release.manifest.encrypted
                             ? WriteDatabaseManifest(candidate_.database, candidate_.manifest,
                                                     version, true, &error, stop_)
                             : WriteUnencryptedManifest(candidate_.database, candidate_.manifest,
                                                        version, &error, stop_);
  ThrowIfStopped(stop_);
  if (!described) throw Unusable(error);
  Check(SaveFile(candidate_.ReleasePath(), release.text), candidate_.ReleasePath());
  Check(SyncToDisk(candidate_.database), candidate_.database);
}

// In this order, a crash between two renames leaves a manifest or a release that does not fit the
// catalogue, which makes the next sync install it again.
void Installer::Commit() const {
  // SQLite would replay the old file's journal into the new one.
  for (const char* suffix : {"-wal", "-shm", "-journal"}) {
    const fs::path journal = installed_.database.string() + suffix;
    Check(unlink(journal.c_str()) == 0 || errno == ENOENT, journal);
  }
  Rename(candidate_.database, installed_.database);
  Rename(candidate_.manifest, installed_.manifest);
  Rename(candidate_.ReleasePath(), installed_.ReleasePath());
  SyncToDisk(installed_.Folder());  // not every file system can sync a folder
}

}  // namespace kavel
