// Writes the manifest beside a catalogue file: its version, digest, size and schema. Keeps no
// state; safe on any thread.
#pragma once

#include <filesystem>
#include <string>

namespace kavel {

// Describes the file at `database` as it is now. False with the reason in `error`, when given,
// and an earlier manifest untouched when that cannot be done.
bool WriteDatabaseManifest(const std::filesystem::path& database,
                           const std::filesystem::path& manifest, const std::string& version,
                           bool encrypted, std::string* error = nullptr);

// The same for a file that a writer changed. Fails while some of its changes are still in the log
// beside it, as they are when others had the file open while the writer closed it.
bool WriteUnencryptedManifest(const std::filesystem::path& database,
                              const std::filesystem::path& manifest, const std::string& version,
                              std::string* error = nullptr);

}  // namespace kavel
