// The files of the database folder, and whether a release would bring anything new. Thread-safe.
#pragma once

#include <filesystem>
#include <optional>
#include <stop_token>

#include "engine/catalogue/manifest.h"
#include "engine/update/release.h"

namespace kavel {

struct DatabaseFiles {
  std::filesystem::path database;
  std::filesystem::path manifest;  // describes the catalogue file as it is stored

  // The server's manifest of the last release that was installed.
  std::filesystem::path ReleasePath() const { return Folder() / "projectors.release"; }
  std::filesystem::path Folder() const;
};

DatabaseFiles DatabaseFilePaths(const std::filesystem::path& folder);

// Whether anything is at the catalogue's path. A failed query and a dangling link count as missing.
bool DatabaseFileExists(const DatabaseFiles& files);

struct InstalledCatalogue {
  DatabaseManifest manifest;
  std::optional<DatabaseManifest> release;
  bool intact = false;  // the file exists and matches its manifest
  bool plain = false;   // not enciphered
};

// Computes the digest of the whole file. Throws UpdateError when it is stopped.
InstalledCatalogue InspectInstalled(const DatabaseFiles& files, const std::stop_token& stop);

// True for a newer version, for the same version with another payload, and for any release when
// the installed file is not intact.
bool IsUpdate(const Release& release, const InstalledCatalogue& installed);

// Whether the release offers a delta that was made for exactly this catalogue.
bool DeltaApplies(const Release& release, const InstalledCatalogue& installed);

}  // namespace kavel
