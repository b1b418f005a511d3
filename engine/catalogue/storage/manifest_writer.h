// Writes the manifest for a catalogue file: its version, digest, size and schema. Stateless;
// thread-safe.
#pragma once

#include <filesystem>
#include <string>

namespace kavel {

// Writes a manifest for the current contents of `database`. On failure, returns false with the
// reason in `error` and leaves any existing manifest unchanged.
bool WriteDatabaseManifest(const std::filesystem::path& database,
                           const std::filesystem::path& manifest, const std::string& version,
                           bool encrypted, std::string* error = nullptr);

// Like WriteDatabaseManifest, for a file edited by a writer. Fails if changes remain in the
// write-ahead log, which happens when other connections were open as the writer closed.
bool WriteUnencryptedManifest(const std::filesystem::path& database,
                              const std::filesystem::path& manifest, const std::string& version,
                              std::string* error = nullptr);

}  // namespace kavel
