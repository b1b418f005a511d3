#include "engine/update/install.h"

#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <fstream>
#include <string>
#include <system_error>
#include <utility>

#include "engine/base/save_file.h"
#include "engine/catalogue/storage/manifest_writer.h"
#include "engine/update/file_writer.h"
#include "engine/update/update_error.h"

namespace kavel {
namespace {

namespace fs = std::filesystem;

constexpr char kLockFile[] = "projectors.lock";
constexpr std::size_t kCopyChunkBytes = 1 << 20;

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

// A fixed name is safe under the lock, and lets the next update remove what a crash left behind.
// What another account left behind cannot be removed, so each has a folder of its own.
std::string PrivateFolderName() {
  return "projectors.update." + std::to_string(geteuid());
}

void Rename(const fs::path& from, const fs::path& to) {
  Check(rename(from.c_str(), to.c_str()) == 0, to);
}

}  // namespace

Installer::Installer(const DatabaseFiles& files, std::stop_token stop)
    : installed_(files),
      candidate_(DatabaseFilePaths(files.Folder() / PrivateFolderName())),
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
  std::ifstream original(installed_.database, std::ios::binary);
  FileWriter writer(copy);
  std::string chunk(kCopyChunkBytes, '\0');
  while (original) {
    ThrowIfStopped(stop_);
    original.read(chunk.data(), std::ssize(chunk));
    writer.Write({chunk.data(), static_cast<std::size_t>(original.gcount())});
  }
  if (!original.eof()) throw UpdateError(installed_.database.string() + " could not be read.");
  writer.Close();
  return copy;
}

void Installer::Prepare(const Release& release) const {
  const std::string& version = release.manifest.version;
  std::string error;
  const bool described = release.manifest.encrypted
                             ? WriteDatabaseManifest(candidate_.database, candidate_.manifest,
                                                     version, true, &error, stop_)
                             : WriteUnencryptedManifest(candidate_.database, candidate_.manifest,
                                                        version, &error, stop_);
  ThrowIfStopped(stop_);
  if (!described) throw UnusableDownloadError(error);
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
