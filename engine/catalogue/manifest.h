// The manifest beside a catalogue file: what the file should be. Safe on any thread.
#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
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
  std::string payload_hash;  // of the file as a server sends it
  std::uint64_t payload_bytes = 0;
};

// Fills `manifest` from a file. False with the reason in `error`, when given, and the record
// untouched when the file cannot be read or lacks a required line.
bool ReadProjectorsManifest(const std::filesystem::path& path, DatabaseManifest& manifest,
                            std::string* error = nullptr);

// The trimmed value after the first "key=" in a manifest's text; nothing when there is none.
std::optional<std::string> ManifestValue(std::string_view text, std::string_view key);

// "projectors.manifest" in the folder of the catalogue file.
std::filesystem::path ManifestPathFor(const std::filesystem::path& database);

// The version that the manifest beside the catalogue file states; empty when there is none.
std::string InstalledDatabaseVersion(const std::filesystem::path& database);

// Whether the file has the size and digest that the manifest states. False with the reason in
// `error`, when given.
bool VerifyDatabaseFile(const std::filesystem::path& manifest,
                        const std::filesystem::path& database, std::string* error = nullptr);

}  // namespace kavel
