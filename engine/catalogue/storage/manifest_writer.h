// Writes the manifest for a catalogue file: its version, digest, size and schema. Stateless;
// thread-safe.
#pragma once

#include <filesystem>
#include <stop_token>
#include <string>

namespace kavel {

// Writes a manifest for the current contents of `database`. On failure, returns false with the
// reason in `error` and leaves any existing manifest unchanged. It also fails on a stop request,
// and for a version with a line break, which could add keys to the manifest.
[[nodiscard]] bool WriteDatabaseManifest(const std::filesystem::path& database,
                                         const std::filesystem::path& manifest,
                                         const std::string& version, bool encrypted,
                                         std::string* error = nullptr,
                                         const std::stop_token& stop = {});

// Like WriteDatabaseManifest, for a file edited by a writer. Fails if changes remain in the
// write-ahead log, which happens when other connections were open as the writer closed.
[[nodiscard]] bool WriteUnencryptedManifest(const std::filesystem::path& database,
                                            const std::filesystem::path& manifest,
                                            const std::string& version,
                                            std::string* error = nullptr,
                                            const std::stop_token& stop = {});

}  // namespace kavel
