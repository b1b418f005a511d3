// Replaces the installed catalogue so that it opens after a crash at any moment. The new files are
// prepared in a private folder and renamed into place; nothing is written in place, because the
// installed file may be a link or be open in a reader. One thread at a time.
#pragma once

#include <filesystem>
#include <stop_token>

#include "engine/base/file_descriptor.h"
#include "engine/update/installed.h"
#include "engine/update/release.h"

namespace kavel {

// Every operation throws UpdateError.
class Installer {
 public:
  // Creates the database folder if necessary and locks it against other processes until the object
  // is destroyed. Throws with kAlreadyRunning when the lock is taken.
  Installer(const DatabaseFiles& files, std::stop_token stop);
  ~Installer();

  // Each empties the private folder and returns the path of the candidate in it: for the caller to
  // create, or as a writable copy of the installed catalogue.
  const std::filesystem::path& NewCandidate();
  const std::filesystem::path& CopyInstalledToCandidate();

  // Writes the manifest of a checked candidate and the release, and syncs all to the disk.
  void Prepare(const Release& release) const;
  // Moves the prepared files into place. It is not interrupted by a stop.
  void Commit() const;

 private:
  DatabaseFiles installed_;
  DatabaseFiles candidate_;
  std::stop_token stop_;
  FileDescriptor lock_;
};

}  // namespace kavel
