// Reads the manifest, the file beside a catalogue that describes its expected contents.
// Thread-safe.
#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <stop_token>
#include <string>
#include <string_view>

#include "engine/catalogue/records.h"

namespace kavel {

struct DatabaseManifest {
  std::string version;
  std::string sha256;  // lower case
  std::uint64_t size_bytes = 0;
  bool encrypted = false;
  SchemaVersion schema;
  std::string payload_hash;  // hash of the file as downloaded
  std::uint64_t payload_bytes = 0;
};

// Reads a manifest file. Returns false with the reason in `error`, leaving `manifest` unchanged, if
// the file cannot be read or lacks a required line.
bool ReadProjectorsManifest(const std::filesystem::path& path, DatabaseManifest& manifest,
                            std::string* error = nullptr);

// The same for a manifest's text.
[[nodiscard]] bool ParseProjectorsManifest(std::string_view text, DatabaseManifest& manifest,
                                           std::string* error = nullptr);

// Returns the trimmed value after the first "key=" in a manifest's text, or nullopt. The match need
// not start a line, so no key may end with another key's name.
std::optional<std::string> ManifestValue(std::string_view text, std::string_view key);

// Returns the path of "projectors.manifest" in the catalogue file's folder.
std::filesystem::path ManifestPathFor(const std::filesystem::path& database);

// Returns the version in the manifest beside the catalogue file, or an empty string.
std::string InstalledDatabaseVersion(const std::filesystem::path& database);

// Checks the file's size and digest against the manifest. On failure, returns false with the reason
// in `error`. A stop request counts as a mismatch.
[[nodiscard]] bool VerifyDatabaseFile(const std::filesystem::path& manifest,
                                      const std::filesystem::path& database,
                                      std::string* error = nullptr,
                                      const std::stop_token& stop = {});

}  // namespace kavel
